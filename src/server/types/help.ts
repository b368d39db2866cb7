// Help manuals, and what users tell the service's operators.
import type { ListPage, PageQuery } from './common'
import type { StoredFile } from './files'
import type { DictItem } from './forms'

/** "1" pictures and text, "2" videos, "4" common problems. */
export type ManualType = '1' | '2' | '4'

/** A class of entries. */
export interface ManualClass {
  id: string
  repository_type: ManualType
  repository_name: string
  describe?: string
  icon_url?: string
}

export interface ManualEntry {
  id: string
  /** The id of the entry's class. A class has no such field, which tells the two apart. */
  repository_id: string
  repository_type: ManualType
  data_name: string
  data_describe?: string
  icon_url?: string
  /** Only a video has `cover_image` and `data_content`. */
  cover_image?: { url: string }[]
  data_content?: { url: string }[]
}

export interface ManualArticle {
  id: string
  data_name: string
  /** HTML, in which "manualKW=57" leads to the entry 57. */
  data_content: string
}

export interface ManualClassQuery extends PageQuery {
  repository_type: ManualType
}

export interface ManualClasses extends ListPage<ManualClass> {
  /** The server may choose its own size, which then holds for the next pages. */
  page_size: number
}

export interface ManualEntryQuery extends PageQuery {
  keyword: string
  repository_id?: string
}

/** What a keyword finds among the manuals of one type. */
export interface ManualFinds {
  classify: ManualClass[]
  content?: ManualEntry[]
}

export interface ProblemType extends DictItem {
  is_default?: 'Y' | 'N'
}

export interface FeedbackSave {
  content: string
  /** The `dict_value` of a problem type. */
  type: string | number
  image: StoredFile[]
  phone: string
}

export interface FeedbackRecord extends FeedbackSave {
  id: string
  /** HTML; empty until somebody has replied. */
  reply: string
  create_time: string
  user: { avatar?: string; username: string }
}
