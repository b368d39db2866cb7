/** The JSON body of every reply. Only the number 1 is success. */
export interface ResponseEnvelope<Data = unknown> {
  code: number
  msg: string
  data: Data
}

export interface PageQuery {
  page: number
  page_size: number
}

export interface ListPage<Row> {
  list: Row[]
  page: number
  last_page: number
  total?: number
}

/** The servers write a flag either way. */
export type Flag = boolean | 0 | 1

export interface Division {
  name: string
  code: string
}

/** Province, city and district, then the detail address. A level without a choice is "", {} or missing. */
export type SiteValue = (Partial<Division> | string)[]
