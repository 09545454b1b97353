import type {
  SportsProfileEdit,
  SportsRoleDetails,
  WorkspaceProfileEntry,
} from '@/domain/sports_profile/sports_workspace_profile'

/** The values of the form in which users write about themselves in a sport. */
export interface SportsProfileForm {
  readonly headline: string
  readonly experienceStartedAt: Date | null
  readonly honors: readonly WorkspaceProfileEntry[]
}

export const formOf = (details: SportsRoleDetails | null): SportsProfileForm => ({
  headline: details?.headline ?? '',
  experienceStartedAt: details?.experienceStartedAt ?? null,
  honors: details?.honors ?? [],
})

/** Returns the form's values in a normalized way, so that two forms can be compared by them. */
export const meaningOf = ({ headline, experienceStartedAt, honors }: SportsProfileForm) => ({
  headline: headline.trim() || null,
  experienceStartedAt,
  honors: honors.map(({ title, description, year }) => ({
    title: title.trim(),
    description: description.trim(),
    year,
  })),
})

/** Returns the values to save; null while the start of the experience is missing. */
export function editOf(form: SportsProfileForm): Omit<SportsProfileEdit, 'categoryId' | 'role'> | null {
  const { experienceStartedAt, ...rest } = meaningOf(form)
  return experienceStartedAt && { ...rest, experienceStartedAt }
}
