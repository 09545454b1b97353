import type { ProfileGender } from '@/domain/profile/profile_gender'

export const searchUserRoles = ['member', 'mentor'] as const

export type SearchUserRole = (typeof searchUserRoles)[number]

/** A sports category that the user belongs to, and their role in it. */
export interface UserMembership {
  readonly categoryId: string
  readonly categoryName: string
  readonly latinName: string | null
  readonly role: SearchUserRole | null
}

/** Somebody whom the search has found. */
export interface SearchUser {
  readonly userId: string
  readonly userName: string | null
  /** The user's name according to the search service. */
  readonly nickname: string | null
  readonly bio: string | null
  readonly age: number | null
  readonly gender: ProfileGender | null
  readonly memberships: readonly UserMembership[]
  /** Rating and count are null until enough people have voted. */
  readonly ratingAverage: number | null
  readonly ratingCount: number | null
  readonly experienceStartedAt: Date | null
  /** The pieces of text that matched the query, by field. They contain markup: show them as plain text. */
  readonly highlight: ReadonlyMap<string, readonly string[]>
}

export function primaryRoleOf({ memberships }: SearchUser): SearchUserRole | null {
  return memberships.find(({ role }) => role !== null)?.role ?? null
}

/** Filters that are blank or left out do not narrow the search. */
export interface SearchUsersQuery {
  readonly query?: string
  readonly gender?: ProfileGender | null
  readonly city?: string | null
  readonly province?: string | null
  readonly country?: string | null
  readonly role?: SearchUserRole | null
  readonly groupId?: string | null
  readonly categoryId?: string | null
  readonly minAge?: number | null
  readonly maxAge?: number | null
  readonly minRating?: number | null
  readonly minExperienceMonths?: number | null
  /** A predefined order of the service, or a list of fields to sort by, the most important first. */
  readonly sort: 'relevance' | 'newest' | 'oldest' | 'random' | readonly SearchSortByItem[]
  /** Keeps a random order the same from page to page. */
  readonly randomSeed?: number | null
  readonly limit: number
  readonly nextSearchAfter?: string | null
}

export interface SearchSortByItem {
  readonly field: string
  readonly order: 'asc' | 'desc'
}

export interface SearchUsersPage {
  readonly users: readonly SearchUser[]
  readonly total: number | null
  /** Null on the last page. */
  readonly nextSearchAfter: string | null
  readonly randomSeed: number | null
}
