// The four invoice applications, and all in which they differ.
import type { InvoiceKind } from '@/server/types'

interface KindOfInvoice {
  titleText: string
  shortName: string
  listPage: `pages/custom/${string}List`
  fillPage: `pages/custom/${string}Fill`
  /** The field for the contract, and the list that contracts are picked from. */
  contract?: { id: string; title: string; source: string }
}

export const INVOICE_KINDS = {
  cl: {
    titleText: '材料发票',
    shortName: '材料',
    listPage: 'pages/custom/materialinvoiceList',
    fillPage: 'pages/custom/materialinvoiceFill',
    contract: { id: 'caigouhetong', title: '材料合同', source: 'material_contract' },
  },
  lw: {
    titleText: '劳务发票',
    shortName: '劳务',
    listPage: 'pages/custom/laborinvoiceList',
    fillPage: 'pages/custom/laborinvoiceFill',
    contract: { id: 'laowuhetong', title: '劳务合同', source: 'labor_team_contract' },
  },
  qt: {
    titleText: '其他发票',
    shortName: '其他',
    listPage: 'pages/custom/otherinvoiceList',
    fillPage: 'pages/custom/otherinvoiceFill',
    contract: undefined,
  },
  fb: {
    titleText: '分包发票',
    shortName: '分包',
    listPage: 'pages/custom/subinvoiceList',
    fillPage: 'pages/custom/subinvoiceFill',
    contract: { id: 'fenbaohetong', title: '分包合同', source: 'sub_contract' },
  },
} as const satisfies Record<InvoiceKind, KindOfInvoice>

/** Nothing for a kind that only the server knows. */
export const kindOf = (code: string) => Object.entries(INVOICE_KINDS).find(([key]) => key === code)?.[1]
