import type { ManualType } from '@/server'

export const MANUAL_TITLES: Record<ManualType, string> = { 1: '图文介绍', 2: '视频介绍', 4: '常见问题' }
