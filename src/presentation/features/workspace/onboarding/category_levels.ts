import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'

/** The categories that the user has opened in the tree of sports, from the top down. */
export type CategoryPath = readonly WorkspaceCategory[]

/** Returns the path that is shown. A single top category is open from the start, because it leaves no choice. */
export function effectivePath(path: CategoryPath, categories: readonly WorkspaceCategory[]): CategoryPath {
  return path.length === 0 && categories.length === 1 ? categories : path
}

export function levelAt(
  path: CategoryPath,
  categories: readonly WorkspaceCategory[],
): readonly WorkspaceCategory[] {
  return path.at(-1)?.children ?? categories
}

/** Marks the first sport of each group on this level: the name of the group is shown above it. */
export function withGroupHeadings(level: readonly WorkspaceCategory[]) {
  const named = new Set<string>()
  return level.map((category) => {
    const { groupId } = category
    const isFirst = groupId !== null && !named.has(groupId)
    if (isFirst) named.add(groupId)
    return { category, isFirst }
  })
}

/** Colours of the Material palette. They are the same in every theme, because they only tell groups apart. */
const groupColors = ['#2196f3', '#009688', '#673ab7', '#ff9800', '#e91e63', '#3f51b5']

/** Returns the colour of a group. It depends only on the group's id. Null without a group. */
export function groupColor(groupId: string | null): string | null {
  if (!groupId?.trim()) return null
  let hash = 0
  for (let index = 0; index < groupId.length; index++)
    hash = (Math.imul(hash, 31) + groupId.charCodeAt(index)) & 0x7fffffff
  return groupColors[hash % groupColors.length] ?? null
}
