// What forms are told of a project: the contract with its client, who answers for it, and where money goes.
import { DEMO_PEOPLE, QINGLING } from '../../people.ts'
import { pick, textOf } from './books.ts'
import type { World } from '../../world.ts'
import { contractOf, ledgersOf, type Ledger } from './figures.ts'

const BANKS = ['中国工商银行杭州余杭支行', '中国建设银行杭州临平支行', '杭州银行良渚支行']

/** Under the keys that a picked project carries. One without a contract has no amount. */
export function projectFacts(ledger: Ledger) {
  const { sn, title, client, owner } = ledger.project
  const contract = pick(ledger.books, 'contract').at(-1)?.record.main
  const number = sn.replace(/\D/g, '').padStart(6, '0')
  return {
    project_sn: sn,
    xiangmumingcheng: title,
    hetongbianhao: textOf(contract?.hetongbianhao),
    hetongmingcheng: textOf(contract?.hetongmingcheng),
    hetongzongjine: contract ? contractOf(ledger).total : '',
    jianshedanwei: client,
    xiangmuguishu: owner,
    lianxidianhua: DEMO_PEOPLE.projectHead.phone,
    kaihumingcheng: client,
    bank_name: BANKS[Number(number) % BANKS.length] ?? '',
    bank_account: `622202120801${number}7`,
  }
}

/** Those of the larger company's project at `place`. */
export function projectAt(world: World, place: number) {
  const ledger = ledgersOf(world, QINGLING)[place]
  if (!ledger) throw new Error(`There is no project ${place}`)
  return projectFacts(ledger)
}

/** Which of them a new form gets for the current project, by the field's `fromId`. */
export const FACT_SOURCES = {
  source_prj_name: 'xiangmumingcheng',
  source_prj_code: 'project_sn',
  source_hetongbianhao: 'hetongbianhao',
  source_hetongmingcheng: 'hetongmingcheng',
  source_hetongzongjine: 'hetongzongjine',
  source_lianxiren: 'xiangmuguishu',
  source_lianxifangshi: 'lianxidianhua',
  source_build: 'jianshedanwei',
} satisfies Record<string, keyof ReturnType<typeof projectFacts>>
