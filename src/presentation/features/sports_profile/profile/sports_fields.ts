import type { Language } from '@/core/texts/language'
import type { UserMembership } from '@/domain/explore/search_user'
import { type UserWorkspace, workspaceName } from '@/domain/workspace/user_workspace'
import { disciplineName, type WorkspaceCategory } from '@/domain/workspace/workspace_category'

/** A sport for which the user's profile can be shown. */
export interface SportsField {
  readonly id: string
  readonly name: string
  readonly latinName: string | null
}

/** Returns each sport of the memberships once. If there are none, returns the requested sport. */
export function sportsFieldsOf(
  memberships: readonly Pick<UserMembership, 'categoryId' | 'categoryName' | 'latinName'>[],
  askedId: string | null,
): SportsField[] {
  const fields = new Map<string, SportsField>()
  for (const { categoryId: id, categoryName: name, latinName } of memberships) {
    if (id && !fields.has(id)) fields.set(id, { id, name, latinName })
  }
  if (fields.size === 0 && askedId) fields.set(askedId, { id: askedId, name: '', latinName: null })
  return [...fields.values()]
}

/**
 * Returns the sport to show first: the requested one, the sport of the open workspace, or any. Null if there are none.
 */
export function firstFieldOf(
  fields: readonly SportsField[],
  askedId: string | null,
  selected: UserWorkspace | null,
): string | null {
  const wanted = [askedId, selected && (selected.categoryId || selected.rootCategoryId)]
  const found = wanted.find((wantedId) => fields.some(({ id }) => id === wantedId))
  return found ?? fields[0]?.id ?? null
}

interface KnownNames {
  language: Language
  workspaces: readonly UserWorkspace[]
  directory: ReadonlyMap<string, WorkspaceCategory>
}

/** Returns the name of a sport in `language`; null while it is unknown. */
export function fieldNameOf(
  field: SportsField,
  { language, workspaces, directory }: KnownNames,
): string | null {
  const { id, name, latinName } = field
  const given = language === 'fa' ? name : latinName
  if (given && given !== id) return given
  const workspace = workspaces.find(({ categoryId }) => categoryId === id)
  const category = directory.get(id)
  const known = workspace
    ? workspaceName(workspace, language)
    : category && disciplineName(category, language).name
  return known || null
}
