// A project's part tree as plain data, and the marks in it. Lists of thousands of parts are drawn from these.
import type { PartTreeNode } from '@/server'

export interface PartNode extends Pick<PartTreeNode, 'id' | 'label' | 'area_type'> {
  /** Stays the same when the tree is loaded again after a rename. */
  key: string
  /** 0 at the top. */
  depth: number
  parent?: PartNode
  /** Absent for a part. Empty for a branch without parts. */
  children?: PartNode[]
}

export interface PartTree {
  roots: PartNode[]
  /** Every node, from the top down. */
  nodes: PartNode[]
}

export function buildTree(records: readonly PartTreeNode[]): PartTree {
  const nodes: PartNode[] = []
  function build(siblings: readonly PartTreeNode[], parent?: PartNode): PartNode[] {
    return siblings.map(({ id, label, area_type, children }, index) => {
      const key = parent ? `${parent.key}.${index}` : String(index)
      const node: PartNode = { id, label, area_type, key, depth: (parent?.depth ?? -1) + 1, parent }
      nodes.push(node)
      if (children) node.children = build(children, node)
      return node
    })
  }
  return { roots: build(records), nodes }
}

export function findPart({ nodes }: PartTree, id: string): PartNode | undefined {
  return nodes.find((node) => node.id === id)
}

/** The next part under the same parent, or the one before. The first follows the last. */
export function neighbourOf({ roots }: PartTree, node: PartNode, step: 1 | -1): PartNode {
  const siblings = (node.parent?.children ?? roots).filter(({ id }) => id !== undefined)
  return siblings.at((siblings.indexOf(node) + step) % siblings.length) ?? node
}

/** The nodes that are marked. A marked branch without marks below it stands for all its parts. */
export type Marks = ReadonlySet<PartNode>

/** Marks a node and all nodes above it. Above a marked node, all are marked already. */
function withPath(marks: Set<PartNode>, node: PartNode): void {
  for (let above: PartNode | undefined = node; above && !marks.has(above); above = above.parent)
    marks.add(above)
}

function withoutBranch(marks: Set<PartNode>, node: PartNode): void {
  marks.delete(node)
  node.children?.forEach((child) => withoutBranch(marks, child))
}

/** Unmarks a node with all below it, and each level above it under which nothing is marked any more. */
function unmark(marks: Set<PartNode>, node: PartNode): void {
  withoutBranch(marks, node)
  let { parent } = node
  while (parent && !parent.children?.some((child) => marks.has(child))) {
    marks.delete(parent)
    parent = parent.parent
  }
}

export function toggleMark(marks: Marks, node: PartNode): Marks {
  const next = new Set(marks)
  if (marks.has(node)) unmark(next, node)
  else withPath(next, node)
  return next
}

/** Marks the parts of a house type or class, or takes their marks away. */
export function markType({ nodes }: PartTree, marks: Marks, type: string, isMarked: boolean): Marks {
  const next = new Set(marks)
  for (const node of nodes) {
    if (node.children || node.area_type !== type) continue
    if (isMarked) withPath(next, node)
    else if (next.has(node)) unmark(next, node)
  }
  return next
}

/** The marks that stand for the parts with these ids. */
export function marksOf({ nodes }: PartTree, ids: readonly string[]): Marks {
  const marks = new Set<PartNode>()
  const wanted = new Set<string | undefined>(ids)
  for (const node of nodes) if (!node.children && wanted.has(node.id)) withPath(marks, node)
  return marks
}

export const isAllMarked = ({ nodes }: PartTree, marks: Marks) =>
  nodes.length > 0 && marks.size === nodes.length

/** How many are marked at each depth. */
export function countMarks(marks: Marks): number[] {
  const counts = [0, 0, 0, 0]
  for (const { depth } of marks) counts[depth] = (counts[depth] ?? 0) + 1
  return counts
}

const idsBelow = ({ id, children }: PartNode): string[] =>
  children ? children.flatMap(idsBelow) : id === undefined ? [] : [id]

/** The ids of the parts that the marks stand for. */
export function chosenIds({ roots }: PartTree, marks: Marks): string[] {
  function chosenOf(node: PartNode): string[] {
    const chosen = node.children?.filter((child) => marks.has(child)).flatMap(chosenOf) ?? []
    return chosen.length > 0 ? chosen : idsBelow(node)
  }
  return roots.filter((node) => marks.has(node)).flatMap(chosenOf)
}
