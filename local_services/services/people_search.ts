import { digits, fields, matching, oneOf, optional, text } from '../frame/fields.ts'
import { type Frame, readQuery, type Service } from '../frame/service.ts'
import { sports } from '../people/sports.ts'
import { strangersIn } from '../people/strangers.ts'
import { detailsIn, nameOf, ratingsIn } from './fitness/sports_profile.ts'
import { visibleInformationOf } from './profile_information.ts'
import { publicProfileOf } from './profiles.ts'
import { type Membership, membershipsOf, roles } from './workspace/memberships.ts'

const sortBy = matching(/^(rating|experience):(asc|desc)(,(rating|experience):(asc|desc))*$/)
const wanted = fields({
  q: optional(text),
  gender: optional(oneOf('male', 'female', 'unknown')),
  city: optional(text),
  province: optional(text),
  country: optional(text),
  role: optional(oneOf('member', 'mentor')),
  groupId: optional(text),
  categoryId: optional(text),
  minAge: optional(digits),
  maxAge: optional(digits),
  minRating: optional(matching(/^\d+\.\d+$/)),
  minExperienceMonths: optional(digits),
  sortBy: optional(sortBy),
  sort: optional(oneOf('relevance', 'newest', 'oldest', 'random')),
  seed: optional(digits),
  limit: digits,
  searchAfter: optional(digits),
})

type Wanted = ReturnType<typeof wanted>

const month = 30.4 * 24 * 3_600_000
const roleOf = ({ role }: Membership) => (role === roles.mentor ? 'mentor' : 'member')

/** Finds people by their public information and by their sports. */
export const peopleSearch: Service = {
  path: '/search/api',
  start(http, frame) {
    http.get('/search/users', frame.signedIn, (c) => {
      const query = readQuery(c, wanted)
      strangersIn(frame)
      const seed = query.seed ?? 1 + Math.floor(Math.random() * 1_000_000)
      const found = [...frame.state.table('memberships').keys()]
        .flatMap((userId) => personOf(frame, userId, query) ?? [])
        .filter((person) => isWanted(person, query, frame.now()))
        .sort(orderOf(query, seed))
      const start = query.searchAfter ?? 0
      const end = start + query.limit
      return c.json({
        items: found.slice(start, end).map(({ joinedAt: _, ...person }) => person),
        total: found.length,
        nextSearchAfter: end < found.length ? String(end) : null,
        randomSeed: seed,
      })
    })
  },
}

type Person = NonNullable<ReturnType<typeof personOf>>

/** Returns undefined for deleted accounts, and for people without an active membership that fits the query. */
function personOf(frame: Frame, userId: string, { categoryId, groupId, role }: Wanted) {
  const profile = publicProfileOf(frame, userId)
  const fitting = membershipsOf(frame, userId).filter((membership) => {
    const sport = sports.find(({ id }) => id === membership.sportId)
    return (
      membership.periodEnd > frame.now() &&
      (categoryId === undefined || sport?.id === categoryId) &&
      (groupId === undefined || sport?.group.id === groupId) &&
      (role === undefined || roleOf(membership) === role)
    )
  })
  const [first] = fitting
  if (!profile || profile.is_deleted || !first) return undefined
  const key = nameOf({ userId, categoryId: first.sportId, role: roleOf(first) })
  const scores = [...ratingsIn(frame.state).values()].filter((rating) => rating.key === key)
  return {
    userId,
    userName: profile.user_name,
    nickname: profile.name,
    bio: profile.bio,
    ...visibleInformationOf(frame.state, userId, false, frame.now()),
    memberships: fitting.map((membership) => ({
      categoryId: membership.sportId,
      categoryName: sports.find(({ id }) => id === membership.sportId)?.name.fa,
      role: roleOf(membership),
    })),
    sportsMetrics: {
      ratingAverage: scores.length && scores.reduce((sum, { score }) => sum + score, 0) / scores.length,
      ratingCount: scores.length,
      experienceStartedAtUtc: detailsIn(frame.state).get(key)?.experienceStartedAtUtc ?? null,
    },
    joinedAt: first.activatedAt,
  }
}

function isWanted(person: Person, query: Wanted, now: number): boolean {
  const { ratingAverage, experienceStartedAtUtc } = person.sportsMetrics
  const months = experienceStartedAtUtc ? (now - Date.parse(experienceStartedAtUtc)) / month : 0
  const places = ['city', 'province', 'country'] as const
  return (
    (query.gender === undefined || person.gender === query.gender) &&
    places.every((place) => query[place] === undefined || person[place] === query[place]) &&
    (query.minAge === undefined || (person.age ?? 0) >= query.minAge) &&
    (query.maxAge === undefined || (person.age ?? 1000) <= query.maxAge) &&
    (query.minRating === undefined || ratingAverage >= Number(query.minRating)) &&
    (query.minExperienceMonths === undefined || months >= query.minExperienceMonths) &&
    (query.q === undefined || `${person.nickname} ${person.userName}`.includes(query.q))
  )
}

function orderOf({ sort, sortBy }: Wanted, seed: number): (one: Person, other: Person) => number {
  const byRating = ({ sportsMetrics }: Person) => sportsMetrics.ratingAverage
  const byStart = ({ sportsMetrics }: Person) =>
    sportsMetrics.experienceStartedAtUtc ? Date.parse(sportsMetrics.experienceStartedAtUtc) : Number.MAX_VALUE
  const [field, order] = sortBy?.split(',')[0]?.split(':') ?? []
  const sign = order === 'desc' || sort === 'newest' ? -1 : 1
  const value = (person: Person): number => {
    if (field) return field === 'rating' ? byRating(person) : byStart(person)
    if (sort === 'random') return shuffled(person.userId, seed)
    return person.joinedAt
  }
  return (one, other) => sign * (value(one) - value(other))
}

/** Returns a pseudo-random number, which is always the same for the same user and seed. */
function shuffled(userId: string, seed: number): number {
  let hash = seed
  for (const character of userId) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0
  return Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d)
}
