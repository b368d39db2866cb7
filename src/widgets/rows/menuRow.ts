export interface MenuRow {
  /** The title on the left. */
  key: string
  /** The value on the right. Plain text, since it is often a name that somebody typed. */
  val?: string
  icon?: 'wechat' | 'qq' | 'ding'
  class?: 'yellow' | 'green' | 'red'
  /** Shows the arrow. */
  right?: boolean
  /** Shows the value in blue. */
  isBinding?: boolean
  type?: string
}
