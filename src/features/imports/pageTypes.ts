import type { Page } from '@/shell'
import type { ClassifiedEntry, ImportBuilding } from './importSet'

interface BuildingMessage {
  types: readonly ClassifiedEntry[]
  /** The names that are taken. */
  buildingNames: readonly string[]
  copySources: readonly ImportBuilding[]
}

declare module '@/shell' {
  interface PageTable {
    'pages/object/oneClickImport/oneClickImport': Page<{ project_name: string; project_sn: string }>
    'pages/object/oneClickImport/components/createPosition/createPosition': Page<
      Record<string, never>,
      ImportBuilding,
      BuildingMessage
    >
  }
}
