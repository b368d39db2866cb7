import type { ImportOffers, PartNames } from '@/server/types'
import {
  objects,
  oneOf,
  Refusal,
  signedInUser,
  text,
  texts,
  wholeNumber,
  type Answers,
  type Call,
} from '../../call.ts'
import { projectOf } from '../projects/world.ts'
import { levelsOf } from './parts.ts'
import { TEMPLATES } from './templates.ts'
import { workInput } from './works.ts'
import { addPart, addWork, findConstruction, type Construction, type WorkInput } from './world.ts'

interface NewPart {
  names: Partial<PartNames>
  works: WorkInput[]
}

function readWork(call: Call): WorkInput {
  const [plan_start_time, plan_finish_time] = texts(call, 'time')
  const { name: sub_name, workload: acreage } = call.fields
  return workInput({ ...call, fields: { sub_name, acreage, plan_start_time, plan_finish_time } })
}

/** The parts in an entry, whose levels are those from `level` down. */
function readParts(
  entry: Call,
  [level, ...below]: readonly (keyof PartNames)[],
  typeNames: readonly string[],
  above: Partial<PartNames> = {},
): NewPart[] {
  const names = level ? { ...above, [level]: text(entry, 'title') } : above
  if (below.length > 0)
    return objects(entry, 'children').flatMap((child) => readParts(child, below, typeNames, names))
  if (!typeNames.includes(text(entry, 'type'))) throw new Refusal(`未知的户型或分类：${text(entry, 'type')}`)
  return [
    { names: { ...names, area_type: text(entry, 'type') }, works: objects(entry, 'subItems').map(readWork) },
  ]
}

/** The template that a batch names. */
function readTemplate(call: Call) {
  const type = oneOf(call, 'type', ['residence', 'custom'])
  const keys = TEMPLATES.filter((offer) => offer.type === type).flatMap(({ template }) => template)
  return {
    type,
    template_type: oneOf(
      call,
      'template_type',
      keys.map(({ templateType }) => templateType),
    ),
  }
}

export const importAnswers: Answers = {
  'GET /api/project_progress/template'(call) {
    const { type, template_type } = findConstruction(call.world, projectOf(call).sn) ?? {}
    const data: ImportOffers = {
      config: TEMPLATES,
      template: template_type ? { type, template_type } : undefined,
    }
    return { data }
  },

  /** Takes one building or part. The first replaces all that the project has. */
  'POST /api/project_progress/import'(call) {
    const { world } = call
    const { sn: project_sn } = projectOf(call)
    const former = findConstruction(world, project_sn)
    const batch = wholeNumber(call, 'batch', 1)
    const userId = signedInUser(call).id
    if (batch > 1 && former?.importedBy !== userId) throw new Refusal('其他人已开始导入该项目')
    if (batch > 1 && batch !== (former?.importedBatches ?? 0) + 1)
      throw new Refusal('导入批次不正确，请重新提交')

    const types = objects(call, 'area_type_method').map((type) => ({
      title: text(type, 'title'),
      image: text(type, 'image'),
    }))
    const [entry, ...more] = objects(call, 'data')
    if (!entry || more.length > 0) throw new Refusal('每批只能导入一条数据')
    const template = readTemplate(call)
    const typeNames = types.map(({ title }) => title)
    const parts = readParts(entry, levelsOf(template), typeNames)

    // All has been read, so a refused batch changes nothing.
    const construction: Construction =
      batch > 1 && former ? former : { project_sn, ...template, types, parts: [] }
    if (construction !== former)
      world.constructions = [...world.constructions.filter((held) => held !== former), construction]
    Object.assign(construction, { importedBatches: batch, importedBy: userId })
    for (const { names, works } of parts) {
      const part = addPart(world, construction, { ...names, userId })
      for (const work of works) addWork(world, part, work)
    }
    return { msg: '导入成功' }
  },
}
