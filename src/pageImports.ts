// The files of all pages and embedded views. It would be a fifth of the script at the start, so it is loaded after the
// first page.
import type { Component } from 'vue'
import type { PageDataType } from '@/engines/applications'
import type { EmbeddedFile } from '@/engines/applications/builtInDetails'

interface Module {
  default: Component
}

export const pages = import.meta.glob<Module>([
  './**/pages/**/*.vue',
  '!./features/sign-in/pages/login/index.vue',
  '!./features/developer/**',
])

/** The embedded views with which built-in applications show their records. */
export const embedded: Record<PageDataType, () => Promise<EmbeddedFile>> = {
  budgetDetail: () => import('@/features/budgets/embedded/budgetDetail.vue'),
  businessPlanDetail: () => import('@/features/budgets/embedded/businessPlanDetail.vue'),
  depositDe: () => import('@/features/bonds/embedded/depositDe.vue'),
  guaranteeHandleDetail: () => import('@/features/bonds/embedded/guaranteeHandleDetail.vue'),
  projectincome: () => import('@/features/invoices/embedded/projectincome.vue'),
  repairApproval: () => import('@/features/attendance/embedded/repairApproval.vue'),
}
