// The formats of a text editor: which are on at the cursor, and how each is turned on and off.
import type Squire from 'squire-rte'

const BLOCK = 'p, div, h1, h2, h3, h4, h5, h6, li, td, th'

export function blockAtCursor(editor: Squire): HTMLElement | null | undefined {
  const { startContainer: node } = editor.getSelection()
  return (node instanceof Element ? node : node.parentElement)?.closest<HTMLElement>(BLOCK)
}

/** List items and table cells do not become headings. */
function setHeading(editor: Squire, isOn: boolean): void {
  const range = editor.getSelection()
  const { startContainer, startOffset, endContainer, endOffset } = range
  const blocks: HTMLElement[] = []
  editor.forEachBlock((block) => void blocks.push(block), false, range)
  editor.saveUndoState(range)
  for (const block of blocks.filter(({ tagName }) => /^(P|DIV|H\d)$/.test(tagName))) {
    const changed = document.createElement(isOn ? 'h2' : 'p')
    for (const { name, value } of block.attributes) changed.setAttribute(name, value)
    changed.append(...block.childNodes)
    block.replaceWith(changed)
  }
  // The text has moved to the new blocks, and has to be selected again. From an empty block, no text has moved.
  if (startContainer.isConnected && endContainer.isConnected) {
    range.setStart(startContainer, startOffset)
    range.setEnd(endContainer, endOffset)
  }
  editor.setSelection(range).focus()
}

const align = (side: string) => (editor: Squire, isOn: boolean) => editor.setTextAlignment(isOn ? side : '')
const isAligned = (side: string) => (editor: Squire) => blockAtCursor(editor)?.style.textAlign === side

interface Format {
  isOn: (editor: Squire) => boolean
  set: (editor: Squire, isOn: boolean) => unknown
}

export const FORMATS = {
  bold: {
    isOn: (editor) => editor.hasFormat('B'),
    set: (editor, isOn) => (isOn ? editor.bold() : editor.removeBold()),
  },
  italic: {
    isOn: (editor) => editor.hasFormat('I'),
    set: (editor, isOn) => (isOn ? editor.italic() : editor.removeItalic()),
  },
  underline: {
    isOn: (editor) => editor.hasFormat('U'),
    set: (editor, isOn) => (isOn ? editor.underline() : editor.removeUnderline()),
  },
  heading: { isOn: (editor) => /^H\d$/.test(blockAtCursor(editor)?.tagName ?? ''), set: setHeading },
  center: { isOn: isAligned('center'), set: align('center') },
  right: { isOn: isAligned('right'), set: align('right') },
} satisfies Record<string, Format>

export type FormatName = keyof typeof FORMATS

export const formatsAtCursor = (editor: Squire) =>
  (Object.keys(FORMATS) as FormatName[]).filter((name) => FORMATS[name].isOn(editor))
