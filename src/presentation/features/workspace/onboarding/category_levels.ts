import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'

/** Where somebody stands in the tree of sports: the categories that they have opened, from the top down. */
export type CategoryPath = readonly WorkspaceCategory[]

/** A single top category is no choice: one stands below it from the beginning. */
export function effectivePath(path: CategoryPath, categories: readonly WorkspaceCategory[]): CategoryPath {
  return path.length === 0 && categories.length === 1 ? categories : path
}

export function levelAt(
  path: CategoryPath,
  categories: readonly WorkspaceCategory[],
): readonly WorkspaceCategory[] {
  return path.at(-1)?.children ?? categories
}

/** Each group is named once on a level, above the first sport that belongs to it. */
export function withGroupHeadings(level: readonly WorkspaceCategory[]) {
  const named = new Set<string>()
  return level.map((category) => {
    const { groupId } = category
    const isFirst = groupId !== null && !named.has(groupId)
    if (isFirst) named.add(groupId)
    return { category, isFirst }
  })
}

/** Material's own shades: they say which sports belong together, in any theme. */
const groupColors = ['#2196f3', '#009688', '#673ab7', '#ff9800', '#e91e63', '#3f51b5']

/** The same for each sport of a group, whatever else is there; null without a group. */
export function groupColor(groupId: string | null): string | null {
  if (!groupId?.trim()) return null
  let hash = 0
  for (let index = 0; index < groupId.length; index++)
    hash = (Math.imul(hash, 31) + groupId.charCodeAt(index)) & 0x7fffffff
  return groupColors[hash % groupColors.length] ?? null
}
