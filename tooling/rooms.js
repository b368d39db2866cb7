// The lint rule that keeps the layers of the source apart: imports go up this list only, and never between features.
import { dirname, join, relative, resolve, sep } from 'node:path'

const FLOORS = ['lib', 'shell', 'device', 'server', 'store', 'saving', 'widgets', 'engines', 'features']
const SOURCE = resolve(import.meta.dirname, '../src')

/** @param {string} file */
function placeOf(file) {
  const [top = '', next = ''] = relative(SOURCE, file).split(sep)
  // What stands beside the rooms (main.ts, the local service) is above them all.
  const floor = FLOORS.includes(top) ? FLOORS.indexOf(top) : FLOORS.length
  return { floor, room: top === 'features' ? `features/${next}` : top }
}

/** @type {import('eslint').Rule.RuleModule} */
export const rooms = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const here = placeOf(context.filename)

    /** @param {import('eslint').Rule.Node & { source?: unknown, importKind?: string, exportKind?: string }} node */
    function check(node) {
      if (node.importKind === 'type' || node.exportKind === 'type') return
      const name = /** @type {{ value?: unknown } | null | undefined} */ (node.source)?.value
      if (typeof name !== 'string' || !/^(@\/|\.)/.test(name)) return
      const there = placeOf(
        name.startsWith('@/') ? join(SOURCE, name.slice(2)) : resolve(dirname(context.filename), name),
      )
      if (here.floor === FLOORS.length || there.floor < here.floor || there.room === here.room) return
      context.report({
        node,
        message: `${here.room} may not import ${there.room}. Move the shared part up the guide's list of rooms, open a page, or declare a port.`,
      })
    }

    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    }
  },
}
