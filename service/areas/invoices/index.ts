// Invoices that the company receives, and what it is paid.
import type { BringbackResult } from '@/server/types'
import { INVOICE_KINDS } from '../../../src/features/invoices/invoice/invoiceKinds.ts'
import { paged, text, type Area, type Call } from '../../call.ts'
import { addApplication, builtIn, MONEY } from '../applications/seed.ts'
import { booksOf, pick, type Side } from '../projects/books.ts'
import { addDictionaries } from '../dictionary/seed.ts'
import { INCOME, incomeAnswers, incomeForm } from './incomes.ts'
import { invoiceAnswers } from './invoiceAnswers.ts'
import { invoiceForm } from './invoices.ts'
import { poolAnswers, poolForm, POOLS } from './pools.ts'
import { seedPools } from './seed.ts'

const SIDES = { material_contract: '材料', labor_team_contract: '劳务', sub_contract: '分包' } as const

/** The contracts of one side, of the project that the call names. */
const pickContract =
  (side: Side) =>
  (call: Call, companyId: string): BringbackResult => {
    const rows = pick(booksOf(call.world, companyId), 'signed', side)
      .filter(({ project_sn }) => project_sn === call.fields.project_sn)
      .map(({ partner, record: { main } }) => ({
        hetongmingcheng: String(main.hetongmingcheng),
        hetongbianhao: String(main.hetongbianhao),
        duifang: partner,
      }))
      .filter(({ hetongmingcheng }) => hetongmingcheng.includes(text(call, 'keyword')))
    const head = [
      { back_value: 'hetongmingcheng', back_label: '合同名称', line: 1 },
      { back_value: 'hetongbianhao', back_label: '合同编号' },
      { back_value: 'duifang', back_label: '对方单位' },
    ]
    return { head, content: { list: paged(call, rows).list, total: rows.length } }
  }

export const invoices = {
  seed(world) {
    const look = { app_group: MONEY, icon_url: 'icon-invoice', icon_color: '#7b61ff' }
    for (const [kind, describe, page] of [
      ['lw', '登记劳务的进项发票', 'laborinvoice'],
      ['fb', '登记分包的进项发票', 'subinvoice'],
      ['qt', '登记其他的进项发票', 'otherinvoice'],
    ] as const) {
      const { titleText: app_name } = INVOICE_KINDS[kind]
      addApplication(world, { ...look, ...builtIn(page), app_name, describe, form: invoiceForm(kind) })
    }
    for (const [type, page, describe] of [
      ['1', 'personal', '收集自己的发票'],
      ['2', 'project', '收集发票，再归集到项目与合同'],
    ] as const)
      addApplication(world, {
        ...look,
        ...builtIn(`invoicePool/${page}`),
        app_name: POOLS[type],
        describe,
        form: poolForm,
      })
    addApplication(world, {
      ...look,
      ...builtIn('projectincome'),
      icon_url: 'icon-fund',
      app_name: INCOME,
      describe: '登记项目收到的工程款',
      form: incomeForm,
    })
    addDictionaries(world, { sys_gck_type: '工程预付款 工程进度款 工程结算款 质保金' })
    seedPools(world)
    for (const [source, side] of Object.entries(SIDES)) world.bringbacks.set(source, pickContract(side))
  },

  answers: { api: { ...invoiceAnswers, ...poolAnswers, ...incomeAnswers } },
} satisfies Area
