// The files of all pages and parts. This list would be a fifth of the script that starts the app, so it is loaded after the
// first page.
import type { Component } from 'vue'
import type { PageDataType } from '@/engines/applications'
import type { PartFile } from '@/engines/applications/builtInDetails'

interface Module {
  default: Component
}

export const pages = import.meta.glob<Module>([
  './**/pages/**/*.vue',
  './**/components/kw-*/**/*.vue',
  '!./features/sign-in/pages/login/index.vue',
  '!./widgets/components/kw-vendor/vesko-popup/*',
  '!./features/developer/**',
])

/** The parts with which built-in applications show their records. */
export const parts: Record<PageDataType, () => Promise<PartFile>> = {
  budgetDetail: () => import('@/features/budgets/parts/budgetDetail.vue'),
  businessPlanDetail: () => import('@/features/budgets/parts/businessPlanDetail.vue'),
  depositDe: () => import('@/features/bonds/parts/depositDe.vue'),
  guaranteeHandleDetail: () => import('@/features/bonds/parts/guaranteeHandleDetail.vue'),
  projectincome: () => import('@/features/invoices/parts/projectincome.vue'),
  repairApproval: () => import('@/features/attendance/parts/repairApproval.vue'),
}
