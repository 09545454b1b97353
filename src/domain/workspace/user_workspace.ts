/** The account's role in a workspace: athlete (`member`) or coach (`mentor`). Services and storage use the numbers. */
export const workspaceRoleValues = { member: 1, mentor: 2 } as const

export type WorkspaceRoleType = keyof typeof workspaceRoleValues

export function workspaceRoleOf(value: number | null): WorkspaceRoleType {
  return value === workspaceRoleValues.mentor ? 'mentor' : 'member'
}

/** Texts by language code. */
export type Translations = Readonly<Record<string, string>>

/** One membership of an account: a sports category, and the account's role in it. */
export interface UserWorkspace {
  /** Made by `workspaceIdOf`. */
  id: string
  rootCategoryId: string
  groupId: string | null
  groupName: string | null
  groupNameTranslations: Translations
  rootCategoryName: string | null
  rootCategoryNameTranslations: Translations
  categoryId: string
  name: string
  nameTranslations: Translations
  latinName: string | null
  memberRoleTitleTranslations: Translations
  mentorRoleTitleTranslations: Translations
  memberRoleTitle: string
  mentorRoleTitle: string
  role: WorkspaceRoleType
  isActive: boolean
  /** Null if it is not known; then `periodEndUtc` decides. */
  isExpired: boolean | null
  periodEndUtc: Date | null
}

export const workspaceIdOf = (categoryId: string, role: WorkspaceRoleType): string => `${categoryId}:${role}`

/** Whether the workspace can be opened: also if it has expired, because users may still read what happened in it. */
export function canBrowse({ isActive, isExpired, periodEndUtc }: UserWorkspace, now: number): boolean {
  if (isActive) return true
  return isExpired ?? (periodEndUtc !== null && periodEndUtc.getTime() <= now)
}

/**
 * Returns the workspace as expired if its period has ended since the service sent it (`told`, in milliseconds). If the
 * service itself calls it active after the end of its period, it stays active.
 */
export function membershipAt(
  workspace: UserWorkspace,
  { told, now }: { told: number; now: number },
): UserWorkspace {
  const end = workspace.periodEndUtc?.getTime()
  const hasEnded = workspace.isActive && end !== undefined && told < end && end <= now
  return hasEnded ? { ...workspace, isActive: false, isExpired: true } : workspace
}

/** The name in the language; the service's general name if there is no translation. */
export const workspaceName = (
  { name, nameTranslations }: Pick<UserWorkspace, 'name' | 'nameTranslations'>,
  language: string,
): string => nameTranslations[language] ?? name

/** What this sport calls its athletes or coaches. */
export function titleForRole(workspace: UserWorkspace, role: WorkspaceRoleType, language: string): string {
  return role === 'mentor'
    ? (workspace.mentorRoleTitleTranslations[language] ?? workspace.mentorRoleTitle)
    : (workspace.memberRoleTitleTranslations[language] ?? workspace.memberRoleTitle)
}

/** Whether the workspace is an active membership with the role: only then can its user act as athlete or coach. */
export const isActiveAs = (
  role: WorkspaceRoleType,
  workspace: UserWorkspace | null,
): workspace is UserWorkspace => workspace?.isActive === true && workspace.role === role
