import type { Flag, PageQuery } from './common'

export type VideoCategory = 'HELP' | 'STUDY'

export interface VideoRecord {
  id: string
  data_name?: string
  /** Some videos of the home tab have this instead of `data_name`. */
  title?: string
  cover_image?: { url: string }[]
  data_content?: { url: string }[]
  /** "m:ss", or seconds. */
  duration?: string | number
  play_num?: number
  /** Whom the video is for: a list, or words with commas in between. */
  data_label?: string[] | string
  size?: string
  new?: Flag
}

/** A classification of a category. A search names it by its `repository_name`. */
export interface VideoRepository {
  id: string
  repository_name: string
  label?: string[] | Record<string, string>
  detail?: VideoRecord[]
}

export interface VideoCenterHome {
  hot?: VideoRecord[]
  /** By category; `desc` has "·" between its words. */
  config: Record<string, { title: string; desc?: string }>
}

/** The conditions of a search. A condition that is not set has no key. */
export interface VideoSearch {
  play_num?: { field_type: 'Sort'; field_value: 'asc' | 'desc' }
  publish_time?: { field_type: 'Sort'; field_value: 'asc' | 'desc' }
  repository_name?: { field_type: 'Choice'; field_value: string[] }
  data_label?: { field_type: 'Choice'; field_value: string[] }
  data_name?: { field_type: 'Text'; field_value: string }
}

export interface VideoQuery extends PageQuery {
  category: VideoCategory
  list_type: 'all'
  search?: VideoSearch
}

export interface VideoList {
  list?: VideoRecord[]
  last_page: number
}
