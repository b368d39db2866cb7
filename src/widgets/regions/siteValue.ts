import type { Division, SiteValue } from '@/server'

/** The province (0), city (1) or district (2) of a site, with empty texts where nothing is chosen. */
export function levelOf(site: SiteValue, level: number): Division {
  const entry = site[level]
  const { name = '', code = '' } = typeof entry === 'object' ? { ...entry } : {}
  return { name, code }
}

export const levelsOf = (site: SiteValue) => [0, 1, 2].map((level) => levelOf(site, level))

/** "浙江省-杭州市-余杭区" */
export function siteText(site: SiteValue): string {
  const names = levelsOf(site).map(({ name }) => name)
  return names.filter(Boolean).join('-')
}
