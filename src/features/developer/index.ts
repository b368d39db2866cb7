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
    'pages/developer/rows': Page
    'pages/developer/form': Page
    'pages/developer/longForm': Page<{ length?: number }>
    'pages/developer/filter': Page
    'pages/developer/tabs': Page
    'pages/developer/files': Page
    'pages/developer/guide': Page
    'pages/developer/charts': Page
  }
}

export function addDeveloperPages(): void {
  const byLink = { openByLink: true } as const
  definePages({
    'pages/developer/index': { settings: byLink, load: () => import('./pages/developer/index.vue') },
    'pages/developer/step': { settings: {}, load: () => import('./pages/developer/step.vue') },
    'pages/developer/list': {
      settings: {
        pullDown: true,
        reachBottomDistance: 150,
      },
      load: () => import('./pages/developer/list.vue'),
    },
    'pages/developer/search': { settings: {}, load: () => import('./pages/developer/search.vue') },
    'pages/developer/empty': { settings: byLink, load: () => import('./pages/developer/empty.vue') },
    'pages/developer/broken': { settings: {}, load: () => import('./pages/developer/broken.vue') },
    'pages/developer/rows': { settings: byLink, load: () => import('./pages/developer/rows.vue') },
    'pages/developer/form': { settings: byLink, load: () => import('./pages/developer/form.vue') },
    'pages/developer/longForm': { settings: {}, load: () => import('./pages/developer/longForm.vue') },
    'pages/developer/filter': { settings: byLink, load: () => import('./pages/developer/filter.vue') },
    'pages/developer/tabs': { settings: byLink, load: () => import('./pages/developer/tabs.vue') },
    'pages/developer/files': { settings: byLink, load: () => import('./pages/developer/files.vue') },
    'pages/developer/guide': { settings: byLink, load: () => import('./pages/developer/guide.vue') },
    'pages/developer/charts': { settings: byLink, load: () => import('./pages/developer/charts.vue') },
  })
}
