// Finds out which type each field of the servers' answers has, as `src/server` tells it. The app makes each answer fit.
import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import ts from 'typescript'
import type { AnswerTypes, RecordType, ValueType } from '../src/server/fitAnswer.ts'

const { Any, Intersection, Null, NumberLike, StringLike, Undefined, Unknown } = ts.TypeFlags
const RECORD = ts.TypeFlags.Object | Intersection

const SOURCE = fileURLToPath(new URL('../src/', import.meta.url))

const filesIn = (folder: string) =>
  readdirSync(SOURCE + folder)
    .filter((name) => /^\w+\.ts$/.test(name))
    .map((name) => `${SOURCE}${folder}/${name}`)

const FOLDERS = ['server/areas', 'server/callbackLayer', 'server/types', 'lib', 'device']

/** What the servers send without having been asked. */
const UNASKED = 'SocketFrame'

function readSource(): ts.Program {
  return ts.createProgram({
    rootNames: FOLDERS.flatMap(filesIn),
    options: {
      strict: true,
      lib: ['lib.es2022.d.ts'],
      module: ts.ModuleKind.ESNext,
      moduleResolution: ts.ModuleResolutionKind.Bundler,
      paths: { '@/*': [`${SOURCE}*`] },
      types: [],
      // The imports would bring in the whole app, which takes seconds.
      noResolve: true,
    },
  })
}

/** `npm start` sees a change of the types when it is started again. */
export function findAnswerTypes(): AnswerTypes {
  const program = readSource()
  const checker = program.getTypeChecker()
  const records: RecordType[] = []
  const places = new Map<string, number>()

  const isList = (type: ts.Type): type is ts.TypeReference =>
    checker.isArrayType(type) || checker.isTupleType(type)

  /** What a value is that has one of these types. Gives nothing if the value has to stay as it is. */
  function valueTypeOf(types: readonly ts.Type[]): ValueType | undefined {
    const parts = types.flatMap((type) => (type.isUnion() ? type.types : type))
    const [first] = parts.filter(({ flags }) => !(flags & Undefined))
    const isOnly = (flags: number) => parts.every((part) => part.flags & (flags | Undefined))
    if (!first || parts.some(({ flags }) => flags & (Null | Unknown))) return undefined
    if (parts.some(({ flags }) => flags & Any))
      throw new Error(
        `An answer in src/server has the type "any". Or its type comes from none of ${FOLDERS.join()}.`,
      )
    if (isOnly(StringLike)) return 'text'
    if (isOnly(NumberLike)) return 'number'
    const others = parts.filter((part) => part.flags & RECORD && !isList(part))
    const place = others.length > 0 ? placeOf(others) : undefined
    const entries = parts.filter(isList).flatMap((list) => checker.getTypeArguments(list))
    if (!parts.some(isList)) return place ?? 'any'
    const entry = valueTypeOf(entries.map((type) => checker.getNonNullableType(type))) ?? 'any'
    return place === undefined ? [entry] : [entry, place]
  }

  /** The place in `records` of one that has the fields of all these types. */
  function placeOf(types: readonly ts.Type[]): number {
    const key = types.map((type) => (type as ts.Type & { id: number }).id).join()
    const known = places.get(key)
    if (known !== undefined) return known
    const [always, maybe]: RecordType = [{}, {}]
    const place = records.push([always, maybe]) - 1
    places.set(key, place)

    const names = types.flatMap((type) => checker.getPropertiesOfType(type)).map(({ name }) => name)
    for (const name of new Set(names)) {
      const found = types.flatMap((type) => checker.getPropertyOfType(type, name) ?? [])
      const fields = found.some(({ flags }) => flags & ts.SymbolFlags.Optional) ? maybe : always
      const type = valueTypeOf(found.map((field) => checker.getTypeOfSymbol(field)))
      fields[name] = type === 'text' && /id$/i.test(name) ? 'id' : type
    }
    const others = types.flatMap((type) => checker.getIndexInfosOfType(type)).map(({ type }) => type)
    maybe['*'] = valueTypeOf(others)
    return place
  }

  const found = new Map<string, ts.Type[]>()
  const note = (name: string, type: ts.Type) => found.set(name, [...(found.get(name) ?? []), type])

  function visit(node: ts.Node): void {
    ts.forEachChild(node, visit)
    if (ts.isTypeAliasDeclaration(node) && node.name.text === UNASKED)
      note(UNASKED, checker.getTypeAtLocation(node))
    // A row: `get<Data, Answer>('/api/…')`.
    const answer = ts.isCallExpression(node) && node.typeArguments?.[1]
    if (!answer) return
    for (const argument of node.arguments) {
      const type = checker.getTypeAtLocation(argument)
      if (type.isStringLiteral() && type.value.startsWith('/'))
        note(type.value, checker.getNonNullableType(checker.getTypeFromTypeNode(answer)))
    }
  }
  for (const file of program.getSourceFiles()) if (file.fileName.startsWith(`${SOURCE}server/`)) visit(file)

  const answers = [...found].map(([name, types]) => [name, valueTypeOf(types) ?? 'any'])
  return { answers: Object.fromEntries(answers) as AnswerTypes['answers'], records }
}
