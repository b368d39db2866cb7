import { expect, test } from 'vitest'
import type { SystemTexts } from '@/server'
import { statementOf, type StatementType } from './systemTexts'

const LINKS = '<a href="1">一</a><a href="2">二</a>'
const texts = { system_privacy_policy: LINKS, system_serve_agreement: LINKS } as SystemTexts

test.each([
  ['ys', true, '<span href="1">一</span><a href="2">二</a>'],
  ['ys', false, LINKS],
  ['fw', true, LINKS],
  ['sm', false, ''],
  ['constructor', false, ''],
])('the statement %s (inside DingTalk: %s)', (type, isDingTalk, html) => {
  expect(statementOf(type as StatementType, texts, isDingTalk).html).toBe(html)
})
