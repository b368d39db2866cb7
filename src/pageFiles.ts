import type { Component } from 'vue'
import type { PageDataType } from '@/engines/applications'
import LoginPage from '@/features/sign-in/pages/login/index.vue'
import type { PageDefinition } from '@/shell'
import DialogPage from '@/widgets/components/kw-vendor/vesko-popup/vesko-popup.vue'
import { pageTable } from './pages'

const findFiles = () => import('./pageImports')

/** These come with the start: an ended session and a lost connection must be shown without a network. */
const AT_HAND: Partial<Record<string, Component>> = {
  'pages/login/index': LoginPage,
  'components/kw-vendor/vesko-popup/vesko-popup': DialogPage,
}

/** The app may start with one of these pages. So they do not wait for the list of all files. */
const FIRST: Partial<Record<string, PageDefinition['load']>> = {
  'pages/index': () => import('@/features/home/pages/index.vue'),
  'pages/custom/h5CorrectiveReply': () => import('@/features/outsiders/pages/custom/h5CorrectiveReply.vue'),
  'pages/custom/h5CorrectiveSupply': () => import('@/features/outsiders/pages/custom/h5CorrectiveSupply.vue'),
  'pages/mine/invitation': () => import('@/features/mine/pages/mine/invitation.vue'),
}

async function fetchFile(file: string): Promise<{ default: Component }> {
  const load = (await findFiles()).pages[file]
  if (!load) throw new Error(`No file ${file}`)
  return load()
}

/** The page table, with the file of each page. */
export function pageDefinitions(): Record<string, PageDefinition> {
  const definitions: Record<string, PageDefinition> = {}
  for (const [room, pages] of Object.entries(pageTable)) {
    for (const [path, settings] of Object.entries(pages)) {
      definitions[path] = {
        settings,
        component: AT_HAND[path],
        load: FIRST[path] ?? (() => fetchFile(`./${room}/${path}.vue`)),
      }
    }
  }
  return definitions
}

export const fetchEmbedded = async (pageDataType: PageDataType) =>
  (await findFiles()).embedded[pageDataType]()
