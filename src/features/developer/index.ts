// Pages for developers, tests and the benchmark, at #/pages/developer/index. `npm run build` leaves them out.
import { definePages, type Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/developer/index': Page
    'pages/developer/step': Page<{ depth: number }, string>
    'pages/developer/list': Page
    'pages/developer/search': Page
    'pages/developer/empty': Page
    'pages/developer/broken': Page
  }
}

export function addDeveloperPages(): void {
  definePages({
    'pages/developer/index': {
      settings: { openByLink: true },
      load: () => import('./pages/developer/index.vue'),
    },
    'pages/developer/step': { settings: {}, load: () => import('./pages/developer/step.vue') },
    'pages/developer/list': {
      settings: {
        pullDown: true,
        reachBottomDistance: 150,
        titleBar: { title: '企业', buttons: [{ text: '筛选' }] },
      },
      load: () => import('./pages/developer/list.vue'),
    },
    'pages/developer/search': {
      settings: {
        titleBar: { title: '', searchPlaceholder: '搜索', buttons: [{ text: '取消' }], hasBackButton: false },
      },
      load: () => import('./pages/developer/search.vue'),
    },
    'pages/developer/empty': {
      settings: { openByLink: true },
      load: () => import('./pages/developer/empty.vue'),
    },
    'pages/developer/broken': { settings: {}, load: () => import('./pages/developer/broken.vue') },
  })
}
