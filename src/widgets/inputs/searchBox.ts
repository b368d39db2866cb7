export interface SearchBox {
  value: string
  placeholder?: string
  /** Offers the clear mark. The page empties `value` itself. */
  clear?: boolean
  noBtn?: boolean
  btnText?: string
}
