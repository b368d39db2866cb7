// What every area answers with, and the checks that a real server would make.
import type { ListPage } from '@/server/types'
import { isObject, parseJson } from '../src/lib/checks.ts'
import type { User } from './areas/accounts/world.ts'
import { findMembership, isAdministrator, type Membership } from './areas/companies/world.ts'
import type { World } from './world.ts'

export interface Call {
  world: World
  token: string
  /** Where the service was reached. */
  origin: string
  fields: Record<string, unknown>
  /** They came in a query or a form, which hold texts and files only. Anything else is written as JSON there. */
  isFlat: boolean
}

/** `data` and `msg` of a success. */
export interface Success {
  data?: unknown
  msg?: string
}

/** By "METHOD /path". */
export type Answers = Record<`${'GET' | 'POST'} /${string}`, (call: Call) => Success | Promise<Success>>

/** The main server, the accounts' server, the message server and the administration's. */
export type Server = 'api' | 'other' | 'ms' | 'admin'

export interface Area {
  /** Its part of a new world, if it keeps anything itself. */
  world?: () => Partial<World>
  /** Fills in the demonstration's data. */
  seed?: (world: World) => void
  answers: Partial<Record<Server, Answers>>
}

export class Refusal extends Error {
  readonly code: number
  readonly data: unknown

  constructor(msg: string, code = 0, data: unknown = null) {
    super(msg)
    this.code = code
    this.data = data
  }
}

/** The names of what holds an id, or several: a colleague's, a part's, a record's, and that of a weekday's shift. */
export const ID_NAME = /(ids?|workNo|use_other|link_value|(mon|tues|wednes|thurs|fri|satur|sun)day)$/i

/** Ids are texts here. The app may send one back as a number, since the real servers write either. */
function withTextIds(value: unknown, name = ''): unknown {
  if (typeof value === 'number') return ID_NAME.test(name) ? String(value) : value
  if (Array.isArray(value)) return value.map((item) => withTextIds(item, name))
  if (!isObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, withTextIds(item, key)]))
}

const isForm = ({ headers }: Request) => headers.get('content-type')?.startsWith('multipart/form-data')

/** The query of a GET, the fields of a form, or a body of JSON. */
export async function readFields(request: Request): Promise<unknown> {
  if (request.method === 'GET') return Object.fromEntries(new URL(request.url).searchParams)
  return isForm(request)
    ? Object.fromEntries(await request.formData())
    : withTextIds(parseJson(await request.text()))
}

export async function readCall(world: World, request: Request): Promise<Call> {
  const fields = await readFields(request).catch(() => undefined)
  if (!isObject(fields)) throw new Refusal('请求格式不正确')
  const isFlat = request.method === 'GET' || isForm(request) === true
  const { origin } = new URL(request.url)
  return { world, token: request.headers.get('token') ?? '', origin, fields, isFlat }
}

const badField = (name: string) => new Refusal(`参数 ${name} 不正确`)

function valueOf({ fields, isFlat }: Call, name: string): unknown {
  const value = fields[name]
  return isFlat && typeof value === 'string' ? withTextIds(parseJson(value), name) : value
}

export function text({ fields }: Call, name: string): string {
  const value = fields[name]
  if (typeof value !== 'string') throw badField(name)
  return value
}

export function texts(call: Call, name: string): string[] {
  const value = valueOf(call, name)
  if (!Array.isArray(value) || !value.every((item) => typeof item === 'string')) throw badField(name)
  return value
}

/** A record, as a call of its own, for the readers above and below. */
export function object(call: Call, name: string): Call {
  const fields = valueOf(call, name)
  if (!isObject(fields)) throw badField(name)
  return { ...call, fields, isFlat: false }
}

/** A list of records, each as a call of its own. */
export function objects(call: Call, name: string): Call[] {
  const value = valueOf(call, name)
  if (!Array.isArray(value) || !value.every(isObject)) throw badField(name)
  return value.map((fields) => ({ ...call, fields, isFlat: false }))
}

export function file({ fields }: Call, name: string): File {
  const value = fields[name]
  if (!(value instanceof File)) throw badField(name)
  return value
}

export function oneOf<const Value>({ fields, isFlat }: Call, name: string, allowed: readonly Value[]): Value {
  const place = allowed.findIndex(
    (value) => value === fields[name] || (isFlat && JSON.stringify(value) === fields[name]),
  )
  if (place < 0) throw badField(name)
  return allowed[place] as Value
}

export function wholeNumber({ fields }: Call, name: string, least: number): number {
  const value = Number(fields[name])
  if (!Number.isInteger(value) || value < least) throw badField(name)
  return value
}

/** The page of `rows` that `page` and `page_size` ask for. Some lists have a size of their own. */
export function paged<Row>(call: Call, rows: Row[], size = wholeNumber(call, 'page_size', 1)) {
  const page = wholeNumber(call, 'page', 1)
  const list = rows.slice((page - 1) * size, page * size)
  return { list, page, last_page: Math.max(Math.ceil(rows.length / size), 1) } satisfies ListPage<Row>
}

function meets(value: unknown, wanted: unknown, key: string): boolean {
  if (Array.isArray(wanted)) return wanted.includes(value)
  if (isObject(wanted))
    return Number(value) >= Number(wanted.start_date) && Number(value) <= Number(wanted.end_date || Infinity)
  return key === 'title' ? String(value).includes(String(wanted)) : value === wanted
}

/** The test of a list's tab and filter, which come as JSON in `param`. The tab -1 stands for every row. */
export function readFilter(call: Call): (row: object) => boolean {
  const { tab_type, tab_value, ...conditions } = object(call, 'param').fields
  if (typeof tab_type === 'string' && tab_value !== -1) conditions[tab_type] = tab_value
  return (row) =>
    Object.entries(conditions).every(([key, wanted]) => meets(row[key as keyof object], wanted, key))
}

/** Whose token it is. Using a token starts its life anew. */
export function signedInUser({ world, token }: Call): User {
  const session = world.sessions.get(token)
  const user = world.users.find(({ id }) => id === session?.userId)
  if (!session || !user || session.endsAt <= world.now()) throw new Refusal('登录已失效，请重新登录', 2001)
  session.endsAt = world.now() + world.tokenLife
  return user
}

/** `uid`, which must be the token's owner. */
export const ownId = (call: Call) => oneOf(call, 'uid', [signedInUser(call).id])

/** The caller's place in the company that a field names. */
export function ownMembership(call: Call, field = 'cid'): Membership {
  const companyId = text(call, field)
  const membership = findMembership(call.world, signedInUser(call).id, companyId)
  if (!membership) throw new Refusal(companyId ? '您不是该企业的成员' : '请先加入企业')
  return membership
}

/** Whom `uid` and `company_id` name, which must be the token's owner in one of their companies. */
export function caller(call: Call): Membership {
  ownId(call)
  return ownMembership(call, 'company_id')
}

/** The caller's place in the current company. */
export function currentMembership(call: Call): Membership {
  const user = signedInUser(call)
  const membership = findMembership(call.world, user.id, user.currentCompanyId)
  if (!membership) throw new Refusal('请先加入企业')
  return membership
}

/** The same, which must be a manager's or the master's. */
export function administrator(call: Call): Membership {
  const membership = currentMembership(call)
  if (!isAdministrator(membership)) throw new Refusal('仅企业管理员可以操作')
  return membership
}
