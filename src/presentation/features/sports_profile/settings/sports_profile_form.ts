import type {
  SportsProfileEdit,
  SportsRoleDetails,
  WorkspaceProfileEntry,
} from '@/domain/sports_profile/sports_workspace_profile'

/** What users tell of themselves in a sport, as it stands in the form. */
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

/** What the form says; two that say the same are equal. */
export const meaningOf = ({ headline, experienceStartedAt, honors }: SportsProfileForm) => ({
  headline: headline.trim() || null,
  experienceStartedAt,
  honors: honors.map(({ title, description, year }) => ({
    title: title.trim(),
    description: description.trim(),
    year,
  })),
})

/** Null as long as the start is missing. */
export function editOf(form: SportsProfileForm): Omit<SportsProfileEdit, 'categoryId' | 'role'> | null {
  const { experienceStartedAt, ...rest } = meaningOf(form)
  return experienceStartedAt && { ...rest, experienceStartedAt }
}
