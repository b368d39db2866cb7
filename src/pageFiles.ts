import type { Component } from 'vue'
import type { BuiltInDetails } from '@/engines/applications'
import LoginPage from '@/features/sign-in/pages/login/index.vue'
import type { PageDefinition } from '@/shell'
import DialogPage from '@/widgets/components/kw-vendor/vesko-popup/vesko-popup.vue'
import { pageTable } from './pages'

/** These come with the start: an ended session and a lost connection must be shown without a network. */
const AT_HAND: Partial<Record<string, Component>> = {
  'pages/login/index': LoginPage,
  'components/kw-vendor/vesko-popup/vesko-popup': DialogPage,
}

const files = import.meta.glob<{ default: Component }>([
  './**/pages/**/*.vue',
  './**/components/kw-*/**/*.vue',
  '!./features/sign-in/pages/login/index.vue',
  '!./widgets/components/kw-vendor/vesko-popup/*',
  '!./features/developer/**',
])

/** The page table, with the file of each page that has one. */
export function pageDefinitions(): Record<string, PageDefinition> {
  const definitions: Record<string, PageDefinition> = {}
  for (const [room, pages] of Object.entries(pageTable)) {
    for (const [path, settings] of Object.entries(pages)) {
      definitions[path] = { settings, component: AT_HAND[path], load: files[`./${room}/${path}.vue`] }
    }
  }
  return definitions
}

const parts = import.meta.glob<{ default: Component }>('./features/*/parts/*.vue')

/** The parts with which built-in applications show their records. A file bears the `pageDataType`. */
export const builtInDetails: BuiltInDetails = Object.fromEntries(
  Object.entries(parts).map(([file, load]) => [file.replace(/^.*\/|\.vue$/g, ''), load]),
)
