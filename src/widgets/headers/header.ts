type LeftMode = 'goback' | 'text' | 'all' | 'exit' | 'no' | ''
type RightMode = 'text' | 'search' | 'scan' | 'msg' | 'explain' | ''

/** The inputs that both headers share. They come back with every tap. */
export interface HeaderInputs {
  titleText?: string
  left?: LeftMode
  leftText?: string
  right?: RightMode
  rightText?: string
}

/** A list page's batch selection, as far as the header reads it. */
export interface BatchState {
  /** In batch mode the page's own buttons take the whole bar. */
  btnType?: boolean | number
}
