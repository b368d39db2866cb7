// How each picker field opens its page, and what it makes of the answer. Without an answer nothing changes.
import { delay } from '@/lib'
import { operatePlanPoolApi, type Field, type FormField } from '@/server'
import { openForResult, refuse } from '@/shell'
import { tell, useMineStore } from '@/store'
import { touch, type Cell } from '../model/cell'
import { applyFillRules, chooseOption, linkedLists } from '../model/fillRules'
import {
  COST_SUBJECT_KEYS,
  FIELD_ID,
  FIELD_SIGN,
  PROJECT_SOURCE,
  SOURCES_WITH_PROJECT,
} from '../model/knownFields'
import { repetitionIn } from '../model/tables'
import { isSet } from '../model/values'
import type { AssociationParameter } from '../pageTypes'
import type { FormInside } from '../useForm'
import { cellById, cellsAround } from './lookUp'

const companyId = () => useMineStore().caller.company_id

/** The cells that a pick fills: those of its row, or else of its form. */
const targetsOf = (form: FormInside, cell: Cell) => (cell.place ? cell.rowCells() : form.cells.value)

function claimProject(form: FormInside): Record<string, unknown> | undefined {
  const project = cellById(form, FIELD_ID.project)
  return project?.text ? { [project.field.field_sign]: project.value } : undefined
}

async function fetchCostSubjects(form: FormInside, cell: Cell) {
  const [parameters, payee] = [FIELD_ID.payType, FIELD_ID.payee].map((id) => cellById(form, id, cell)?.value)
  const query = { company_id: companyId(), ...claimProject(form), parameters, payee }
  return (await operatePlanPoolApi.getRelationSelectData(query)).data
}

export async function pickChoice(form: FormInside, cell: Cell<Field<'Choice'>>): Promise<void> {
  const { field, place } = cell
  const fetched = field.id === FIELD_ID.costSubject ? await fetchCostSubjects(form, cell) : undefined
  if (!form.isOpen()) return
  const information = { ...field, option: fetched?.length ? fetched : field.option, value: cell.value }
  const answer = await openForResult('pages/workbench/choiceList', { information, canClear: cell.canClear })
  if (answer === undefined) return
  if (Array.isArray(answer)) {
    cell.enter(answer)
    return
  }

  const others = place?.list.listData.rowData.filter((row) => row !== place.row) ?? []
  const repetition = repetitionIn({ [field.field_sign]: answer }, others, [field])
  if (repetition) {
    await delay(500)
    return refuse(repetition)
  }
  chooseOption(cell, answer, form.fields.value)
  form.script.announce(field)
}

/** In an expense claim, fills in the payee's first cost subject. If the payee has none, the field is hidden. */
function fillCostSubject(form: FormInside, payee: Record<string, unknown>): void {
  const subject = form.cells.value.find(({ field }) => field.id === FIELD_ID.costSubject)
  const key = COST_SUBJECT_KEYS.find((name) => name in payee)
  subject?.enter(key ? ([payee[key]].flat()[0] ?? '') : '')
  if (subject) subject.field.isHidden = !key
}

export async function pickSuggestion(form: FormInside, cell: Cell<Field<'Think'>>): Promise<void> {
  const { title, target = '', parameters: basisId, relevance = [] } = cell.field
  const isPayee = basisId === FIELD_ID.payType
  const project = isPayee ? claimProject(form) : undefined
  const basis = basisId ? cellById(form, basisId, cell) : undefined
  const lacking =
    isPayee && !project ? '请先选择项目名称!' : basis?.text === '' && `请先填写${basis.field.title}!`
  if (lacking) return refuse(lacking)

  const answer = await openForResult('pages/workbench/thinkList', {
    option: { title, target, value: cell.text },
    parameters: basis?.text,
    customParam: project && { ...project, pay_type: 1 },
    canClear: cell.canClear,
  })
  if (!answer) return
  const picked = Object.fromEntries(answer.map(({ key, value }) => [key, value]))
  applyFillRules(relevance, picked, targetsOf(form, cell))
  if (isPayee && !cell.place) fillCostSubject(form, picked)
}

/** The linked table's key for the linking field: the key from which a picker has filled the field, or else its own. */
function linkSignOf({ id, relevanceId, field_sign }: FormField, around: Cell[]): string {
  const picker = around.find(({ field }) => field.id === relevanceId)?.field
  const rules = picker && 'relevance' in picker ? picker.relevance : []
  return rules?.find((rule) => rule.id === id)?.val ?? field_sign
}

/** What an Affiliated field lists, or the title of the field that must be filled first. */
function linkOf(
  form: FormInside,
  cell: Cell,
  field: Field<'Affiliated'>,
): Partial<AssociationParameter> | string {
  const { link_table, relevance = [], properties = '', h5option } = field
  const marked = (words: (string | undefined)[]) => words.map((word = '') => `#${word}#`).join(' ')
  const head = {
    field_vice_show: marked(relevance.map(({ tit }) => tit)),
    field_vice_title: marked(relevance.map(({ val }) => val)),
  }
  const table = { head, app_id: form.options.app_id, link_table }
  if (isSet(field.isH5Supply)) return { ...table, ...h5option, isH5Supply: 1 }

  // A card links by its parent form's field, even where it has a column of the same name.
  const around = [...cell.rowCells(), ...(form.parent?.cells.value ?? []), ...cellsAround(form)]
  const linking = around.find((other) => other.field.field_sign === properties)
  if (!linking?.text) return linking?.field.title ?? properties
  return { ...table, link_sign: linkSignOf(linking.field, around), link_value: linking.value }
}

export async function pickAssociation(
  form: FormInside,
  cell: Cell<Field<'Association' | 'Affiliated'>>,
): Promise<void> {
  const { field, place } = cell
  const { target = '', relevance = [] } = field
  const link = field.element === 'Affiliated' && field.link_table ? linkOf(form, cell, field) : {}
  if (typeof link === 'string') return refuse(`请先填写${link}`)

  const parameter = { target, company_id: companyId(), ...link }
  const { canClear } = cell
  const records = (await openForResult('pages/workbench/associationList', { parameter, canClear })) ?? []
  const [first] = records
  if (!first) return
  if (place) {
    touch(place.list)
    linkedLists(parameter.head ? records : [first], relevance, place.list.listData, place.row)
  } else {
    applyFillRules(relevance, first, form.cells.value)
  }
}

export async function pickBringback(form: FormInside, cell: Cell<Field<'Bringback'>>): Promise<void> {
  const { field } = cell
  const { target = '', relevance = [], changeDelRelevance = [] } = field
  const pageProject = form.options.bill?.(field)
  // In a card, the parent form's project limits the pick only if the field has `forcedPrjSn`.
  const isInCard = form.parent && !cell.place && !isSet(field.forcedPrjSn)
  const around = isInCard ? form.cells.value : cellsAround(form)
  const bill =
    around.find((other) => other.field.field_sign === FIELD_SIGN.projectNumber)?.text || pageProject
  if (pageProject === 'no') return refuse('请先选择项目!')
  if (isSet(field.forcedPrjSn) && !bill) return tell('请先选择项目!')

  const parameter = { target, company_id: companyId(), value: cell.text }
  const id = cell.place ? field.field_sign : field.id
  const answer = await openForResult('pages/workbench/bringbackList', {
    type: 'bringback',
    id,
    parameter,
    bill,
    canClear: cell.canClear,
  })
  if (!answer?.back) return
  const back = { ...answer.back }
  applyFillRules(relevance, back, targetsOf(form, cell))
  if (cell.place) return

  if (SOURCES_WITH_PROJECT.includes(target)) form.includeProject()
  if (target === PROJECT_SOURCE)
    for (const other of form.cells.value) if (changeDelRelevance.includes(other.field.id)) other.empty()
  const reaction = form.options.bringbackChange?.({ id, back })
  if (reaction instanceof Promise) form.work.track(reaction)
}
