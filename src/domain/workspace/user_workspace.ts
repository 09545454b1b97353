/** What an account is in a workspace, an athlete or a coach, with the numbers that services and stores use. */
export const workspaceRoleValues = { member: 1, mentor: 2 } as const

export type WorkspaceRoleType = keyof typeof workspaceRoleValues

export function workspaceRoleOf(value: number | null): WorkspaceRoleType {
  return value === workspaceRoleValues.mentor ? 'mentor' : 'member'
}

/** Texts by language code. */
export type Translations = Readonly<Record<string, string>>

/** One membership of an account: a sports category, and the account's role in it. */
export interface UserWorkspace {
  /** From category and role: `workspaceIdOf`. */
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
  /** Null when the service has not said. */
  isExpired: boolean | null
  periodEndUtc: Date | null
}

export const workspaceIdOf = (categoryId: string, role: WorkspaceRoleType): string => `${categoryId}:${role}`

/** Whether the workspace may be opened. One that has expired may, to read what happened in it. */
export function canBrowse({ isActive, isExpired, periodEndUtc }: UserWorkspace, now: number): boolean {
  if (isActive) return true
  return isExpired ?? (periodEndUtc !== null && periodEndUtc.getTime() <= now)
}

/**
 * The membership as it is now: its period may have ended since the service told of it. A service that calls it active
 * after its end knows better.
 */
export function membershipAt(
  workspace: UserWorkspace,
  { told, now }: { told: number; now: number },
): UserWorkspace {
  const end = workspace.periodEndUtc?.getTime()
  const hasEnded = workspace.isActive && end !== undefined && told < end && end <= now
  return hasEnded ? { ...workspace, isActive: false, isExpired: true } : workspace
}

/** A name in the language, or as the service gives it to everybody. */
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

/** What athletes and coaches can do in their sport, they can do in a running membership with this role only. */
export const isActiveAs = (
  role: WorkspaceRoleType,
  workspace: UserWorkspace | null,
): workspace is UserWorkspace => workspace?.isActive === true && workspace.role === role
