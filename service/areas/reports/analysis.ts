// What rounds of the sites and complaints have found, and what became of it.
import type { ConstructionAnalysisData, Problem, ProblemLists, StoredFile } from '@/server/types'
import type { World } from '../../world.ts'
import { findUser } from '../accounts/world.ts'
import { pick, sum, type Entry } from '../projects/books.ts'
import type { Ledger } from '../projects/figures.ts'
import { isQuality } from '../projects/lists.ts'
import { filesWith } from '../records/savedRecords.ts'

const urlsOf = (files: StoredFile[]) => files.map(({ url }) => url)

function problemOf(world: World, { project }: Ledger, { record }: Entry): Problem {
  const { main, reply, userId } = record
  const { username = '', phone = '' } = findUser(world, userId) ?? {}
  const text = [main.buwei, main.wenti ?? main.tousuneirong].filter(Boolean).join('：')
  return {
    name: username,
    phone,
    prj_name: project.title,
    problem: { text, urls: urlsOf(filesWith(world, main.zhaopian ?? main.fujian)) },
    ...(reply && { reply: { text: reply.reply_content ?? '', urls: filesWith(world, reply.reply_file) } }),
  }
}

export function constructionAnalysis(world: World, ledgers: Ledger[]): ConstructionAnalysisData {
  const listsOf = (entriesIn: (ledger: Ledger) => Entry[]): ProblemLists => {
    const problems = ledgers.flatMap((ledger) =>
      entriesIn(ledger).map((entry) => problemOf(world, ledger, entry)),
    )
    return {
      rectification: problems.filter(({ reply }) => reply),
      notRectification: problems.filter(({ reply }) => !reply),
    }
  }
  const rewards = ledgers.flatMap(({ books }) => pick(books, 'reward'))
  /** Whoever enters it names it in their own words, such as "罚款". */
  const amountOf = (isBonus: boolean) =>
    sum(
      rewards
        .filter(({ record }) => String(record.main.jiangfaleixing).includes('奖') === isBonus)
        .map(({ record }) => ({ amount: String(record.main.jineheji) })),
    )
  return {
    prjFine: amountOf(false),
    prjBonus: amountOf(true),
    quality: listsOf(({ books }) => pick(books, 'finding').filter(isQuality)),
    safety: listsOf(({ books }) => pick(books, 'finding').filter((entry) => !isQuality(entry))),
    complaint: listsOf(({ books }) => pick(books, 'complaint')),
  }
}
