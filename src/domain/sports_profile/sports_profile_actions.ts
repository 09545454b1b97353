import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** Identifies the profile of a user in one sport, either as an athlete or as a coach. */
export interface SportsProfileKey {
  readonly userId: string
  readonly categoryId: string
  readonly role: WorkspaceRoleType
}

/** The parts of a profile that can be restricted to its owner's coach or athletes, as the service names them. */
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

/** The viewer's own rating of a coach or athlete. */
export interface OwnSportsRating {
  /** Whether the viewer may rate this person. Only people who work or have worked together can rate each other. */
  readonly eligible: boolean
  /** From 1 to 5; null without a rating. */
  readonly score: number | null
}

/** `combined` stands for both active and former relationships. */
export type RelationshipHistoryKind = 'active' | 'former' | 'combined'

/** Somebody with whom the owner of a profile works or has worked. */
export interface SportsRelationship {
  readonly userId: string
  readonly categoryId: string
  readonly role: WorkspaceRoleType
  /** Null if there is none, if it is hidden from the viewer, or if it could not be loaded. */
  readonly fullName: string | null
  /** Whether `fullName` is null because the names could not be loaded. */
  readonly isNameUnavailable: boolean
  readonly active: boolean
  readonly durationSeconds: number
}

/** Privacy settings, ratings and the list of relationships of sports profiles. */
export abstract class SportsProfileActionsRepository {
  /** The parts that the account has restricted on one of its own profiles. */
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
