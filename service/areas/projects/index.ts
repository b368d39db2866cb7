import type { BringbackResult, ProjectCard } from '@/server/types'
import { caller, paged, text, type Area, type Call } from '../../call.ts'

export interface Project {
  companyId: string
  sn: string
  title: string
  client: string
  amount: string
  isSettled: boolean
}

declare module '../../world.ts' {
  interface World {
    projects: Project[]
  }
}

/** Each company has them all, the last one settled. */
const PROJECTS = [
  ['云杉路综合管廊', '杭州余杭城建集团', '38600000.00'],
  ['望湖花园二期', '望湖置业有限公司', '125000000.00'],
  ['青岭中学体育馆', '余杭区教育局', '21800000.00'],
  ['东塘河整治工程', '余杭区水利局', '6400000.00'],
] as const

function projectNamed(call: Call, companyId: string): Project | undefined {
  return call.world.projects.find(
    (held) => held.companyId === companyId && held.sn === call.fields.project_sn,
  )
}

function pickProject(call: Call, companyId: string): BringbackResult {
  const projects = call.world.projects
    .filter((held) => held.companyId === companyId && held.title.includes(text(call, 'keyword')))
    .map(({ sn, title, client, amount, isSettled }) => ({
      project_sn: sn,
      xiangmumingcheng: title,
      jianshedanwei: client,
      hetongzongjine: amount,
      ...(isSettled && { balance: true, balance_title: '该项目已结算，是否继续选择？' }),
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
    for (const { id: companyId } of world.companies) {
      PROJECTS.forEach(([title, client, amount], index) => {
        const sn = `XM${companyId}0${index + 1}`
        const isSettled = index === PROJECTS.length - 1
        world.projects.push({ companyId, sn, title, client, amount, isSettled })
      })
    }
    world.bringbacks.set('project_data', pickProject)
    world.systemSources.set('source_prj_name', (...asked) => projectNamed(...asked)?.title)
    world.systemSources.set('source_prj_code', (...asked) => projectNamed(...asked)?.sn)
  },

  answers: {
    api: {
      'POST /api/project/list'(call) {
        const [{ companyId }, name] = [caller(call), text(call, 'project_name')]
        const cards = call.world.projects
          .filter((project) => project.companyId === companyId && project.title.includes(name))
          .map(({ title, sn }): ProjectCard => ({ xiangmumingcheng: title, project_sn: sn }))
        return { data: paged(call, cards, 10) }
      },
    },
  },
} satisfies Area
