// The company's projects, and what forms ask of them. Their figures are the area after the records.
import type { BringbackResult, ProjectCard } from '@/server/types'
import { caller, paged, text, type Area, type Call } from '../../call.ts'
import { projectFacts, FACT_SOURCES } from './contracts.ts'
import { ledgersOf } from './figures.ts'
import { seedProjects } from './seed.ts'

function pickProject(call: Call, companyId: string): BringbackResult {
  const projects = ledgersOf(call.world, companyId)
    .filter(({ project }) => project.title.includes(text(call, 'keyword')))
    .map((ledger) => ({
      ...projectFacts(ledger),
      ...(ledger.project.finishedOn && { balance: true, balance_title: '该项目已结算，是否继续选择？' }),
    }))
  const head = [
    { back_value: 'xiangmumingcheng', back_label: '项目名称', line: 1 },
    { back_value: 'jianshedanwei', back_label: '建设单位', line: 1 },
    { back_value: 'project_sn', back_label: '项目编号' },
  ]
  return { head, content: { list: paged(call, projects).list, total: projects.length } }
}

export const projects = {
  world: () => ({ projects: [] }),

  seed(world) {
    seedProjects(world)
    world.bringbacks.set('project_data', pickProject)
    for (const [source, fact] of Object.entries(FACT_SOURCES)) {
      world.systemSources.set(source, (call, companyId) => {
        const ledger = ledgersOf(call.world, companyId).find(({ sn }) => sn === call.fields.project_sn)
        return ledger && projectFacts(ledger)[fact]
      })
    }
  },

  answers: {
    api: {
      'POST /api/project/list'(call) {
        const { companyId } = caller(call)
        const name = text(call, 'project_name')
        const cards = call.world.projects
          .filter((project) => project.companyId === companyId && project.title.includes(name))
          .map(({ title, sn }): ProjectCard => ({ xiangmumingcheng: title, project_sn: sn }))
        return { data: paged(call, cards, 10) }
      },
    },
  },
} satisfies Area
