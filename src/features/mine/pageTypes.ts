import type { Page } from '@/shell'

declare module '@/shell' {
  interface PageTable {
    'pages/mine/userInfoEdit': Page
    'pages/mine/framework': Page
    'pages/mine/catalog': Page
    'pages/mine/activeList/list': Page
    'pages/mine/serviceAndHelp/serviceAndHelp': Page
    'pages/mine/valueAddedService/valueAddedService': Page
    'pages/mine/manager': Page
    'pages/mine/pcUrl': Page
    'pages/mine/invInfo': Page
    'pages/workbench/personInfo': Page<{ id: string }>
  }
}
