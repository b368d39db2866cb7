import type { Flag } from './common'

export interface ApplicationEntry {
  ca_id: string
  app_id: string
  app_name: string
  describe?: string
  /** A group's `dict_value`. */
  app_group?: string
  /** The path of the application's picture under `APP_ADMIN`. Without a picture, `icon_url` names an icon. */
  app_style?: string
  icon_url?: string
  icon_color?: string
  /** The user may use the application. */
  author_status?: Flag
  /** The application has its own page, at `custom_url`. */
  custom_status?: Flag
  custom_url?: string
  list_type?: string | number
  /** The explanation of the application, in HTML. */
  app_detail?: string
  /** Set while the application is one of the user's common ones. */
  common_id?: string
}

export interface ApplicationGroup {
  dict_label: string
  dict_value: string
}

export interface ProjectCard {
  xiangmumingcheng: string
  project_sn: string
}

export interface ApplicationCatalog {
  app: ApplicationEntry[]
  app_group: ApplicationGroup[]
  /** The server leaves a null where an application has been withdrawn. */
  app_common: (ApplicationEntry | null)[]
}
