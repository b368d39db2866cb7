/** The file that a Base64 data URL holds. */
export function base64ToFileFn(dataUrl: string, name: string): File {
  const [head = '', content = ''] = dataUrl.split(',')
  const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0))
  return new File([bytes], name, { type: /:([^;]*)/.exec(head)?.[1] })
}
