import {
  anyInteger,
  anyNumber,
  anyText,
  dateTime,
  integer,
  type JsonReader,
  list,
  looseList,
  object,
  orNull,
  record,
} from '@/core/json/json_reader'
import {
  type SearchUser,
  type SearchUsersPage,
  searchUserRoles,
  type UserMembership,
} from '@/domain/explore/search_user'
import { profileGenders } from '@/domain/profile/profile_gender'

const votesNeeded = 5

const trimmedText: JsonReader<string | null> = (value) => anyText(value).trim() || null

/** Reads one of the given names in upper or lower case. Returns null for any other text. */
const nameOf =
  <T extends string>(names: readonly T[]): JsonReader<T | null> =>
  (value) =>
    names.find((name) => name === anyText(value).toLowerCase()) ?? null

const readMembership = object<UserMembership>((field) => ({
  categoryId: field('categoryId', anyText, ''),
  categoryName: field('categoryName', anyText, ''),
  latinName: field('latinName', trimmedText, null),
  role: field('role', nameOf(searchUserRoles), null),
}))

const readMetrics = object((field) => {
  const votes = field('ratingCount', integer, null)
  const hasRating = votes !== null && votes >= votesNeeded
  return {
    ratingCount: hasRating ? votes : null,
    ratingAverage: hasRating ? field('ratingAverage', anyNumber, null) : null,
    experienceStartedAt: field('experienceStartedAtUtc', orNull(dateTime), null),
  }
})

const readHighlight: JsonReader<Map<string, string[]>> = (value) =>
  new Map(
    Object.entries(orNull(record)(value) ?? {}).flatMap(([name, pieces]) =>
      Array.isArray(pieces) ? [[name, list(anyText)(pieces)]] : [],
    ),
  )

const readSearchUser = object<SearchUser>((field) => ({
  userId: field('userId', anyText, ''),
  userName: field('userName', trimmedText, null),
  nickname: field('nickname', trimmedText, null),
  bio: field('bio', trimmedText, null),
  age: field('age', integer, null),
  gender: field('gender', nameOf(profileGenders), null),
  memberships: field('memberships', looseList(readMembership), []),
  ...field('sportsMetrics', readMetrics, readMetrics({})),
  highlight: field('highlight', readHighlight, new Map()),
}))

export const readSearchUsersPage = object<SearchUsersPage>((field) => ({
  users: field('items', looseList(readSearchUser), []),
  total: field('total', orNull(anyInteger), null),
  nextSearchAfter: field('nextSearchAfter', trimmedText, null),
  randomSeed: field('randomSeed', orNull(anyInteger), null),
}))
