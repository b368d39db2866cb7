declare module '@vant/touch-emulator'

declare module '*?url&inline' {
  const dataUrl: string
  export default dataUrl
}

/** Which answers and fields are lists. The build reads it from the types, see `tooling/lists.ts`. */
declare const LISTS: { addresses: readonly string[]; fields: readonly string[] }
