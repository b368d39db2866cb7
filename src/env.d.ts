declare module '@vant/touch-emulator'

declare module '*?url&inline' {
  const dataUrl: string
  export default dataUrl
}
