import type { ApplicationCatalog } from '@/server'

/** An application whose group is unknown is left out. */
export function groupsOf({ app, app_group }: Pick<ApplicationCatalog, 'app' | 'app_group'>) {
  return app_group.map(({ dict_label: title, dict_value }) => ({
    title,
    appArr: app.filter((entry) => entry.app_group === dict_value),
  }))
}
