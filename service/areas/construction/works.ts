import type { ListPage, ProgressLog, ProgressLogItem, ReportFile, SubItem, SubItemList } from '@/server/types'
import { isNumeric } from '../../../src/lib/checks.ts'
import { SECOND } from '../../../src/lib/time.ts'
import {
  objects,
  oneOf,
  paged,
  Refusal,
  signedInUser,
  text,
  texts,
  wholeNumber,
  type Answers,
  type Call,
} from '../../call.ts'
import { dayIn } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { inAll, manDays, sumUp } from './figures.ts'
import { projectOf } from '../projects/world.ts'
import { ownConstruction, partNamed, pictureOf } from './parts.ts'
import {
  addReport,
  newWork,
  stateOf,
  type Construction,
  type Part,
  type Report,
  type Work,
  type WorkInput,
} from './world.ts'

const isDay = (date: string) => /^\d{4}-\d\d-\d\d$/.test(date) && !Number.isNaN(Date.parse(date))

function day(call: Call, name: string): string {
  const date = text(call, name)
  if (!isDay(date)) throw new Refusal(`参数 ${name} 不正确`)
  return date
}

export function workInput(call: Call): WorkInput {
  const { acreage } = call.fields
  if (!text(call, 'sub_name').trim()) throw new Refusal('分项名称不能为空')
  if (!isNumeric(acreage) || Number(acreage) < 0) throw new Refusal('工程量不正确')
  return {
    sub_name: text(call, 'sub_name'),
    acreage: acreage as string,
    plan_start_time: day(call, 'plan_start_time'),
    plan_finish_time: day(call, 'plan_finish_time'),
  }
}

/** The part that the page belongs to, and then those that were chosen beside it. */
function reachedParts(call: Call, construction: Construction): [own: Part, ...others: Part[]] {
  const own = partNamed(call, construction, 'area_id')
  const ids = new Set(texts(call, 'use_other'))
  const chosen = construction.parts.filter(({ id }) => ids.has(id))
  if (chosen.length < ids.size) throw new Refusal('所选部位不存在或已删除')
  return [own, ...chosen.filter((part) => part !== own)]
}

function workOf(call: Call, { works }: Part): Work {
  const work = works.find(({ id }) => id === text(call, 'id'))
  if (!work) throw new Refusal('该分项不存在或已删除')
  return work
}

function images(call: Call, { images: held }: Work): ReportFile[] {
  const isKnown = ({ id }: { id: string }) =>
    held.some((file) => file.id === id) || call.world.files.some((file) => file.id === id)
  return objects(call, 'images').map((file) => {
    const image = {
      id: text(file, 'id'),
      url: text(file, 'url'),
      type: oneOf(file, 'type', ['pic', 'video']),
      title: text(file, 'title'),
      logType: text(file, 'logType'),
    }
    if (!isKnown(image)) throw new Refusal('文件不存在')
    return image
  })
}

/** The work of a history, which may belong to any project of the caller's company. */
function loggedWork(call: Call): Work {
  const id = text(call, 'detail_id')
  for (const { project_sn, parts } of call.world.constructions) {
    const work = parts.flatMap(({ works }) => works).find((held) => held.id === id)
    if (!work) continue
    projectOf({ ...call, fields: { project_sn } })
    return work
  }
  throw new Refusal('该分项不存在或已删除')
}

function logOf({ world }: Call, work: Work, { id, userId, time, describe }: Report): ProgressLog {
  const update_time = Math.floor(time / SECOND)
  return { detail_id: work.id, record_id: id, describe, user_name: usernameOf(world, userId), update_time }
}

export const workAnswers: Answers = {
  'GET /api/project_progress/area'(call) {
    const construction = ownConstruction(call)
    const part = partNamed(call, construction, 'area_id')
    const { works, userId, ...names } = part
    const rows = works.map((work): SubItem => ({
      id: work.id,
      area_id: part.id,
      project_sn: construction.project_sn,
      ...stateOf(work),
    }))
    const main: SubItemList['main'] = {
      ...names,
      area_type_image: pictureOf(construction, part),
      acreage: manDays(sumUp([part], inAll).plan),
      handle_name: usernameOf(call.world, userId),
    }
    const isAsked = call.fields.main === '1'
    return { data: { ...paged(call, rows), ...(isAsked && { main }) } satisfies SubItemList }
  },

  'POST /api/project_progress/add_child'(call) {
    const input = workInput(call)
    // What was added by hand stands first.
    for (const { works } of reachedParts(call, ownConstruction(call)))
      works.unshift(newWork(call.world, input))
    return { msg: '保存成功' }
  },

  'POST /api/project_progress/report_child'(call) {
    const { id: userId } = signedInUser(call)
    const [own, ...others] = reachedParts(call, ownConstruction(call))
    const work = workOf(call, own)
    const reporting_time = day(call, 'reporting_time')
    const progress_rate = wholeNumber(call, 'progress_rate', 0)
    if (progress_rate > 100) throw new Refusal('完成进度不能超过100%')
    if (reporting_time < work.reporting_time || reporting_time > dayIn(call.world, 0))
      throw new Refusal('上报日期不正确')

    const { sub_name } = work
    const progress = { progress_rate, reporting_time }
    const changes = { ...workInput(call), images: images(call, work), ...progress }
    const report = addReport(call.world, work, userId, changes)
    const alike = others.flatMap(({ works }) => works.filter((held) => held.sub_name === sub_name))
    // Whoever has reported for a later day knows better.
    const reached = alike.filter((held) => held.reporting_time <= reporting_time)
    for (const other of reached) addReport(call.world, other, userId, progress)
    const leftOut = alike.length - reached.length
    const msg = leftOut ? `上报成功，${leftOut}个部位已有更晚的上报，未更改` : '上报成功'
    return { msg, data: { detail_id: work.id, record_id: report.id } }
  },

  'POST /api/project_progress/del_child'(call) {
    const part = partNamed(call, ownConstruction(call), 'area_id')
    const work = workOf(call, part)
    part.works = part.works.filter((held) => held !== work)
    return { msg: '删除成功' }
  },

  'POST /api/progress/storeLog'(call) {
    const recordId = text(call, 'record_id')
    const report = loggedWork(call).reports.find(({ id }) => id === recordId)
    if (report?.userId !== signedInUser(call).id) throw new Refusal('该记录不存在')
    report.describe = objects(call, 'data').map(({ fields }) => fields as unknown as ProgressLogItem)
    return {}
  },

  'GET /api/progress/getStoreLog'(call) {
    const work = loggedWork(call)
    if (call.fields.type !== '1') {
      const logs = work.reports.map((report) => logOf(call, work, report))
      return { data: paged(call, logs) satisfies ListPage<ProgressLog> }
    }
    const data = work.revertedReports.map((report): ProgressLog => ({
      ...logOf(call, work, report),
      del_name: usernameOf(call.world, report.revertedBy),
      update_time: Math.floor(report.revertedAt / SECOND),
    }))
    return { data }
  },

  'POST /api/progress/fallbackStore'(call) {
    const work = loggedWork(call)
    const latest = work.reports[0]
    if (latest?.id !== text(call, 'record_id')) throw new Refusal('只能删除最新的一条记录')
    work.reports.shift()
    work.revertedReports.unshift({
      ...latest,
      revertedBy: signedInUser(call).id,
      revertedAt: call.world.now(),
    })
    Object.assign(work, latest.before)
    return { msg: '删除成功' }
  },
}
