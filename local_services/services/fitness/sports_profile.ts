/*
 * Builds what one user sees of another in one sport: the public user, a view for each role held
 * there, and how the two stand to each other. sportsProfileOf collects the parts, and roleView
 * passes most values through the privacy settings of that role. Details, privacy and ratings are
 * tied to a profile by the string from nameOf, so a user's member and coach profiles stay
 * separate. Relationships are not copied here but read from their own table, and they also decide
 * who is exempt from the restrictions.
 */
import type { Frame } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'
import { athlete, coach, friend } from '../../people/first_people.ts'
import { bodybuilding, sports } from '../../people/sports.ts'
import { visibleInformationOf } from '../profile_information.ts'
import { publicProfileOf } from '../profiles.ts'
import { type Membership, membershipsOf, roles } from '../workspace/memberships.ts'
import {
  activeRelationship,
  currentMentorOf,
  isCoached,
  lastRequest,
  type Relationship,
  relationshipsIn,
} from './relationship.ts'
import { mayAskAgain } from './relationship_requests.ts'

export type RoleName = keyof typeof roles

/** Identifies the profile that a user has in a sport, as a member or as a coach. */
export interface RoleKey {
  userId: string
  categoryId: string
  role: RoleName
}

interface Details {
  experienceStartedAtUtc: string
  headline: string | null
  honors: { title: string; description: string; year: number | null }[]
}

/**
 * Both the Privacy type and the default settings are derived from this list, so a new item reaches
 * them without further changes. Settings already stored do not gain it, and a missing value counts
 * as not restricted.
 */
export const privacyItems = [
  'headlineRestricted',
  'experienceRestricted',
  'honorsRestricted',
  'membershipDateRestricted',
  'ratingRestricted',
  'relationshipStatisticsRestricted',
  'relationshipDetailsRestricted',
] as const

/**
 * True hides the part from everyone but insiders.
 */
type Privacy = Record<(typeof privacyItems)[number], boolean>

/**
 * Serves as the key of the details and privacy tables and as the `key` of ratings. If its format
 * changes, rows stored under the old one are no longer found.
 */
export const nameOf = ({ userId, categoryId, role }: RoleKey) => `${userId}/${categoryId}/${role}`

const first = (userId: string, role: RoleName, details: Details): [string, Details] => [
  nameOf({ userId, categoryId: bodybuilding.id, role }),
  details,
]

/**
 * Users without an entry are no error: roleView then gives null for the experience and the
 * headline, and an empty list of honors.
 */
export const detailsIn = (state: State) =>
  state.table<Details>('sports_profiles', [
    first(coach.id, 'mentor', {
      experienceStartedAtUtc: '2012-04-01T00:00:00.000',
      headline: 'قدرت، با حرکت درست',
      honors: [{ title: 'مربیگری درجه یک', description: 'فدراسیون بدنسازی', year: 2016 }],
    }),
    first(athlete.id, 'member', {
      experienceStartedAtUtc: '2021-09-01T00:00:00.000',
      headline: null,
      honors: [],
    }),
    first(friend.id, 'mentor', {
      experienceStartedAtUtc: '2018-01-01T00:00:00.000',
      headline: 'تمرین با لبخند',
      honors: [],
    }),
  ])

/**
 * The cast is needed because Object.fromEntries does not keep the names of the keys in its type.
 */
const allPublic = Object.fromEntries(privacyItems.map((item) => [item, false])) as Privacy

const privacyIn = (state: State) => state.table<Privacy>('sports_privacy')
/**
 * Profiles without settings of their own share one default object. Callers must not change the
 * result in place, or they would change it for all of them; setPrivacy stores a new value instead.
 */
export const privacyOf = (state: State, key: RoleKey): Privacy =>
  privacyIn(state).get(nameOf(key)) ?? allPublic
export const setPrivacy = (state: State, key: RoleKey, privacy: Privacy) =>
  privacyIn(state).set(nameOf(key), privacy)

/** Ratings from 1 to 5. `key` identifies the rated profile. */
export const ratingsIn = (state: State) =>
  state.table<{ raterId: string; key: string; score: number }>('sports_ratings')

/** Returns whom the user works or has worked with in this role: each person once, with the latest relationship. */
export function relationshipsOf(state: State, { userId, categoryId, role }: RoleKey): Relationship[] {
  // A later relationship with the same person replaces the earlier one. If a coach and an athlete
  // stop and begin again, the map holds one entry, the active one, and the pair counts as active
  // and not as former.
  const byPerson = new Map<string, Relationship>()
  for (const one of relationshipsIn(state).values()) {
    // The same person can be a coach in one relationship and an athlete in another, so the role
    // decides which side must match the user.
    const [own, other] = role === 'mentor' ? [one.mentorId, one.studentId] : [one.studentId, one.mentorId]
    if (one.categoryId === categoryId && own === userId) byPerson.set(other, one)
  }
  return [...byPerson.values()]
}

/** Whether the viewer may see restricted parts: only the user, and those who work with the user in this role now. */
const isInsider = (state: State, key: RoleKey, viewerId: string): boolean =>
  viewerId === key.userId ||
  relationshipsOf(state, key).some(
    ({ endedAt, mentorId, studentId }) => endedAt === null && [mentorId, studentId].includes(viewerId),
  )

/**
 * Below this number of scores, neither the average nor the count is shown, only that there are too
 * few.
 */
const ratingsNeeded = 3

function roleView(frame: Frame, viewerId: string, key: RoleKey, { activatedAt, periodEnd }: Membership) {
  const { state, now } = frame
  const details = detailsIn(state).get(nameOf(key))
  const privacy = privacyOf(state, key)
  // Returns null for a restricted value, just as for a missing one, so a viewer cannot tell a
  // hidden headline from none at all.
  const show = <T>(item: keyof Privacy, value: T) =>
    !privacy[item] || isInsider(state, key, viewerId) ? value : null
  const relationships = relationshipsOf(state, key)
  const active = relationships.filter(({ endedAt }) => endedAt === null)
  // Counts people, not relationships: of 5 people, 2 of them active, 3 are former, however often
  // each pair began anew.
  const former = relationships.length - active.length
  const scores = [...ratingsIn(state).values()]
    .filter((one) => one.key === nameOf(key))
    .map(({ score }) => score)
  // Scores of 5, 4 and 3 are 'available' with an average of 12 / 3 = 4. Two scores are
  // 'insufficient', and none is 'unrated'.
  const hasRating = scores.length >= ratingsNeeded
  const ratingStatus = hasRating ? 'available' : scores.length > 0 ? 'insufficient' : 'unrated'
  const isMentor = key.role === 'mentor'
  // A hidden rating status becomes 'withheld', unlike other hidden values. The average is computed
  // only with enough scores, so it never divides by zero. Active and total counts are given for
  // coaches alone, while the former count is given for both roles.
  return {
    information: {
      activatedAtUtc: show('membershipDateRestricted', new Date(activatedAt).toISOString()),
      ratingStatus: show('ratingRestricted', ratingStatus) ?? 'withheld',
      ratingAverage: hasRating
        ? show('ratingRestricted', scores.reduce((sum, score) => sum + score, 0) / scores.length)
        : null,
      ratingCount: hasRating ? show('ratingRestricted', scores.length) : null,
      activeCount: isMentor ? show('relationshipStatisticsRestricted', active.length) : null,
      formerCount: show('relationshipStatisticsRestricted', former),
      totalCount: isMentor ? show('relationshipStatisticsRestricted', relationships.length) : null,
      canViewDetails: mayViewDetails(state, key, viewerId),
      durationSeconds: null,
      subscriptionActive: periodEnd > now(),
    },
    experienceStartedAtUtc: show('experienceRestricted', details?.experienceStartedAtUtc ?? null),
    headline: show('headlineRestricted', details?.headline ?? null),
    honors: show('honorsRestricted', details?.honors ?? []) ?? [],
  }
}

/**
 * Outsiders need both settings to be off: restricting the statistics closes the details too, even
 * if the details themselves are not restricted.
 */
export function mayViewDetails(state: State, key: RoleKey, viewerId: string): boolean {
  const { relationshipStatisticsRestricted, relationshipDetailsRestricted } = privacyOf(state, key)
  return (
    isInsider(state, key, viewerId) || !(relationshipStatisticsRestricted || relationshipDetailsRestricted)
  )
}

/** Returns whether two people work together, or which of them has asked to, as the viewer sees it. */
function relationshipState(frame: Frame, viewerId: string, pair: Parameters<typeof lastRequest>[1]) {
  const active = activeRelationship(frame.state, pair)
  const last = lastRequest(frame.state, pair)
  // Matters only if the last request is pending. Without any request it reads 'incomingPending',
  // but the status below does not use it then.
  const open = last?.requesterId === viewerId ? 'outgoingPending' : 'incomingPending'
  // An accepted request maps to 'none' because a lasting relationship is already reported as
  // 'active'. Once that has ended, the old acceptance no longer says anything about the two.
  const settled = { Accepted: 'none', Rejected: 'rejected', Cancelled: 'cancelled', Pending: open }
  // An active relationship outranks the last request. Memberships are not considered in
  // canSendRequest, so sending can still be refused for lack of one.
  return {
    status: active ? 'active' : last ? settled[last.status] : 'none',
    requestId: last?.id ?? null,
    relationshipId: active?.id ?? null,
    requestedAtUtc: last ? new Date(last.requestedAt).toISOString() : null,
    canSendRequest: !active && mayAskAgain(frame, last),
  }
}

/** Returns what the viewer sees of a user in a sport; undefined if that user has never belonged to it. */
export function sportsProfileOf(frame: Frame, viewerId: string, userId: string, categoryId: string) {
  const { state, now } = frame
  // Expired memberships are not filtered out here; roleView compares their periodEnd with the
  // present for subscriptionActive.
  const own = membershipsOf(frame, userId).filter(({ sportId }) => sportId === categoryId)
  const person = publicProfileOf(frame, userId)
  if (own.length === 0 || !person) return undefined
  const publicUser = {
    isDeleted: person.is_deleted,
    displayName: person.name,
    userName: person.user_name,
    bio: person.bio,
    fileId: person.images[0]?.file_id ?? null,
  }
  // For a deleted user the answer ends here, before any role, relationship or supplementary
  // information is read.
  if (person.is_deleted) return { userId, publicUser, sports: { userId } }
  const viewOf = (role: RoleName) => {
    // Takes the last listed membership if the user has had several in this role. Without one the
    // view is undefined, and JSON leaves it out.
    const membership = own.findLast((one) => one.role === roles[role])
    return membership && roleView(frame, viewerId, { userId, categoryId, role }, membership)
  }
  const member = viewOf('member')
  const mentorId = currentMentorOf(state, userId, categoryId)
  // Holds if the viewer coaches this user in this sport now. Such a coach gets the same flag for
  // the supplementary information as the users themselves.
  const isCoach = isCoached(state, { mentorId: viewerId, studentId: userId, categoryId })
  // The two relationship entries are the two directions of one pair: in `coaching` the shown user
  // is the coach, in `student` the viewer is. On one's own profile the spread of false adds
  // nothing, so `relationships` is absent.
  return {
    userId,
    publicUser,
    supplementary: visibleInformationOf(state, userId, isCoach || viewerId === userId, now()),
    supplementaryUnavailable: false,
    sports: {
      userId,
      categoryName: sports.find(({ id }) => id === categoryId)?.name.fa ?? null,
      member: member && {
        ...member,
        currentMentorId: mentorId,
        currentMentorName: mentorId && (publicProfileOf(frame, mentorId)?.name ?? null),
      },
      mentor: viewOf('mentor'),
      ...(viewerId !== userId && {
        relationships: {
          coaching: relationshipState(frame, viewerId, { mentorId: userId, studentId: viewerId, categoryId }),
          student: relationshipState(frame, viewerId, { mentorId: viewerId, studentId: userId, categoryId }),
        },
      }),
    },
  }
}
