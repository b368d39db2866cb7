// What the home pages show beside the messages. The pictures are drawn here, so that the app ships none of them.
import type { Banner } from '@/server/types'

const SKYLINE = `<g fill="#fff" opacity=".2"><path d="M400 240V130h50v110zM620 240V110h60v130zM690 240v-80h40v80z"/></g>
<path d="M460 240V96h90v144z" fill="#fff" opacity=".32"/>
<g stroke="#fff" fill="none" stroke-width="4" stroke-linejoin="round" opacity=".75">
<path d="M580 240V48h16v192M470 48h210M588 22 500 48M588 22l76 26M588 22v26M505 48v22M580 80l16 24-16 24 16 24-16 24 16 24-16 24"/>
<path d="M490 70h30v12h-30zM476 122h58M476 152h58M476 182h58M476 212h58"/></g>`

/** A building site in one colour. Without a text, the site fills the picture. */
export function sitePicture(hue: number, text = '', line = ''): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${text ? '0 0 710 240' : '330 0 380 240'}">
<linearGradient id="a"><stop stop-color="hsl(${hue} 78% 46%)"/><stop offset="1" stop-color="hsl(${hue - 16} 74% 62%)"/></linearGradient>
<path d="M0 0h710v240H0z" fill="url(#a)"/>${SKYLINE}
<g fill="#fff" font-family="sans-serif"><text x="40" y="108" font-size="42" font-weight="bold">${text}</text>
<text x="40" y="156" font-size="24" opacity=".9">${line}</text></g></svg>`
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}

export function newBanners(): Banner[] {
  const banners = [
    [
      218,
      '工地上的事，手机上办',
      '审批、考勤、票据，随时随地',
      '<p>发起、审批和查询都可以在手机上完成。</p>',
    ],
    [
      166,
      '冬季施工安全提示',
      '防火、防滑、防冻、防中毒',
      '<p>气温骤降，请做好<b>临时用电</b>与<b>高处作业</b>的检查。</p>',
    ],
  ] as const
  return banners.map(([hue, title, line, content]) => ({
    title,
    content,
    image_url: [{ url: sitePicture(hue, title, line), name: '' }],
  }))
}
