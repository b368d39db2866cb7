import { readdirSync, readFileSync } from 'node:fs'
import { parseSync, Visitor, type ESTree } from 'vite'

const SERVER = new URL('../src/server/', import.meta.url)

const isList = (type: ESTree.TSType): boolean =>
  type.type === 'TSUnionType'
    ? type.types.some(isList)
    : type.type === 'TSArrayType' || type.type === 'TSTupleType'

/**
 * The lists in the servers' answers, as the types say: the addresses that answer with a list, and the names of fields. A name
 * that is also given to a text, a number or a named type is left out: such a list may still arrive as null, and its type has
 * to say so. After a change of the types, `npm start` sees new lists when it is started again.
 */
export function findLists(): { addresses: string[]; fields: string[] } {
  // In a tree, null says that an entry is a leaf.
  const [addresses, fields, others] = [new Set<string>(), new Set<string>(), new Set(['child', 'children'])]
  const visitor = new Visitor({
    CallExpression({ typeArguments, arguments: given }) {
      const answer = typeArguments?.params[1]
      if (!answer || !isList(answer)) return
      for (const one of given) if (one.type === 'Literal') addresses.add(String(one.value))
    },
    TSPropertySignature({ key, typeAnnotation }) {
      if (key.type !== 'Identifier' || !typeAnnotation) return
      const type = typeAnnotation.typeAnnotation
      if (isList(type)) fields.add(key.name)
      else if (type.type !== 'TSTypeLiteral') others.add(key.name)
    },
  })
  for (const folder of ['areas/', 'callbackLayer/', 'types/']) {
    for (const file of readdirSync(new URL(folder, SERVER)))
      visitor.visit(parseSync(file, readFileSync(new URL(folder + file, SERVER), 'utf8')).program)
  }
  return {
    addresses: [...addresses].filter((text) => text.startsWith('/')),
    fields: [...fields].filter((name) => !others.has(name)),
  }
}
