import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** One side of somebody in one sport. */
export interface SportsProfileKey {
  readonly userId: string
  readonly categoryId: string
  readonly role: WorkspaceRoleType
}

/** The parts of a sports profile that can be kept from others, by the names that the service gives them. */
export const sportsPrivacyItems = [
  'headlineRestricted',
  'experienceRestricted',
  'honorsRestricted',
  'membershipDateRestricted',
  'ratingRestricted',
  'relationshipStatisticsRestricted',
  'relationshipDetailsRestricted',
] as const

export type SportsPrivacyItem = (typeof sportsPrivacyItems)[number]

/** What the viewer has said of somebody with whom they work or have worked. */
export interface OwnSportsRating {
  /** Whether the viewer may say it. */
  readonly eligible: boolean
  /** From 1 to 5. */
  readonly score: number | null
}

/** Which relationships are meant. */
export type RelationshipHistoryKind = 'active' | 'former' | 'combined'

/** Somebody with whom the owner of a profile works or has worked. */
export interface SportsRelationship {
  readonly userId: string
  readonly categoryId: string
  readonly role: WorkspaceRoleType
  /** Null when it is kept from the viewer. */
  readonly fullName: string | null
  /** The service could not say whether there is one. */
  readonly isNameUnavailable: boolean
  readonly active: boolean
  readonly durationSeconds: number
}

/** What there is to do on sports profiles. */
export abstract class SportsProfileActionsRepository {
  /** What the account keeps from others on one of its own profiles. */
  abstract getPrivacy(key: SportsProfileKey): Promise<Result<ReadonlySet<SportsPrivacyItem>>>
  abstract savePrivacy(
    key: SportsProfileKey,
    restricted: ReadonlySet<SportsPrivacyItem>,
  ): Promise<Result<void>>
  abstract getRating(key: SportsProfileKey): Promise<Result<OwnSportsRating>>
  abstract rate(key: SportsProfileKey, score: number): Promise<Result<OwnSportsRating>>
  abstract getHistory(
    key: SportsProfileKey,
    kind: RelationshipHistoryKind,
    cursor: string | null,
  ): Promise<Result<Page<SportsRelationship>>>
}
