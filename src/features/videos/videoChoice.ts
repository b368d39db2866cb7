// What is chosen in the drawer of a video list, and the search that the server gets for it.
import type { VideoRepository, VideoSearch } from '@/server'

type SortKey = 'play_num' | 'publish_time'
type Order = 'asc' | 'desc'

export const SORTS: readonly {
  key: SortKey
  title: string
  options: readonly [text: string, order: Order][]
}[] = [
  {
    key: 'play_num',
    title: '播放量',
    options: [
      ['由高到低', 'desc'],
      ['由低到高', 'asc'],
    ],
  },
  {
    key: 'publish_time',
    title: '发布时间',
    options: [
      ['顺序', 'asc'],
      ['倒序', 'desc'],
    ],
  },
]

export interface VideoChoice {
  sort?: readonly [SortKey, Order]
  /** A classification, by its name. */
  repository?: string
  /** Some of its labels, in the order in which they were tapped. */
  labels: readonly string[]
}

export const NO_CHOICE: VideoChoice = { labels: [] }

export function labelsIn(repositories: readonly VideoRepository[], name: string | undefined): string[] {
  // If two classifications have the same name, the last one counts.
  const { label = [] } = repositories.filter(({ repository_name }) => repository_name === name).at(-1) ?? {}
  return Object.values(label)
}

export const isSameChoice = (a: VideoChoice, b: VideoChoice) =>
  String([a.sort, a.repository]) === String([b.sort, b.repository]) && String(a.labels) === String(b.labels)

const toggled = <Value>(value: Value, isChosen: boolean) => (isChosen ? undefined : value)

export function tapSort(choice: VideoChoice, sort: readonly [SortKey, Order]): VideoChoice {
  return { ...choice, sort: toggled(sort, String(sort) === String(choice.sort)) }
}

/** Clears the labels, since each classification has its own. */
export function tapRepository(choice: VideoChoice, name: string): VideoChoice {
  return { ...choice, repository: toggled(name, name === choice.repository), labels: [] }
}

export function tapLabel(choice: VideoChoice, label: string): VideoChoice {
  const others = choice.labels.filter((held) => held !== label)
  return { ...choice, labels: others.length < choice.labels.length ? others : [...others, label] }
}

/** The labels are sent in the classification's own order. Gives nothing if nothing is set. */
export function searchOf(
  { sort, repository, labels }: VideoChoice,
  repositories: readonly VideoRepository[],
  keyword = '',
): VideoSearch | undefined {
  const search: VideoSearch = {}
  if (sort) search[sort[0]] = { field_type: 'Sort', field_value: sort[1] }
  if (repository !== undefined) search.repository_name = { field_type: 'Choice', field_value: [repository] }
  const chosen = labelsIn(repositories, repository).filter((label) => labels.includes(label))
  if (chosen.length > 0) search.data_label = { field_type: 'Choice', field_value: chosen }
  if (keyword) search.data_name = { field_type: 'Text', field_value: keyword }
  return Object.keys(search).length > 0 ? search : undefined
}
