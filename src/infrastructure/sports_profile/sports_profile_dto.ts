import { calendarDay, localDay } from '@/core/json/calendar_day'
import {
  anyInteger,
  anyText,
  boolean,
  dateTime,
  enveloped,
  filledText,
  integer,
  isTrue,
  type JsonField,
  type JsonReader,
  looseList,
  number,
  object,
  objectInEitherCase,
  orNull,
  record,
} from '@/core/json/json_reader'
import {
  type SportsMemberDetails,
  type SportsProfileEdit,
  type SportsRoleDetails,
  type SportsRoleInformation,
  type SportsWorkspaceProfile,
  type WorkspaceProfileEntry,
  withoutDetails,
} from '@/domain/sports_profile/sports_workspace_profile'
import {
  relationshipOf,
  relationshipStatuses,
  type WorkspaceRelationship,
} from '@/domain/sports_profile/workspace_relationship'
import { readVisibleProfile } from '../profile/visible_profile_dto'

const noId = '00000000-0000-0000-0000-000000000000'

/** Returns null for an empty id, and for the one of zeros, which services send instead of none. */
export function readId(field: JsonField, key: string): string | null {
  const id = field(key, filledText, null)
  return id === noId ? null : id
}

/** Reads true or false, which may also come as a text. Returns null for anything else. */
export function readTruth(field: JsonField, key: string): boolean | null {
  const told = field(key, orNull(anyText), null)?.toLowerCase()
  return told === 'true' || (told === 'false' ? false : null)
}

/** Returns null for a value that is not an object. Throws for an object that cannot be read. */
const whenObject =
  <T>(read: JsonReader<T>): JsonReader<T | null> =>
  (value, name) =>
    orNull(record)(value) && read(value, name)

/** Returns a function that reads the fields of this part of the answer. A missing part has no fields. */
const part: JsonReader<JsonField> = (value) =>
  objectInEitherCase((field) => field)(orNull(record)(value) ?? {})

const readEntry = object<WorkspaceProfileEntry>((field) => ({
  title: field('title', filledText, '') ?? '',
  description: field('description', filledText, '') ?? '',
  year: field('year', orNull(anyInteger), null),
}))

const readInformation = objectInEitherCase<SportsRoleInformation>((field) => ({
  activatedAt: field('activatedAtUtc', orNull(dateTime), null),
  ratingStatus: field('ratingStatus', filledText, null) ?? 'withheld',
  ratingAverage: field('ratingAverage', number, null),
  ratingCount: field('ratingCount', integer, null),
  activeCount: field('activeCount', integer, null),
  formerCount: field('formerCount', integer, null),
  totalCount: field('totalCount', integer, null),
  canViewDetails: field('canViewDetails', isTrue),
  durationSeconds: field('durationSeconds', integer, null),
  subscriptionActive: field('subscriptionActive', boolean, null),
}))

const roleDetails = (field: JsonField): SportsRoleDetails => ({
  information: field('information', whenObject(readInformation), null),
  headline: field('headline', filledText, null),
  experienceStartedAt: field('experienceStartedAtUtc', orNull(calendarDay), null),
  honors: field('honors', looseList(readEntry), []).filter(({ title }) => title !== ''),
})

const readMentor = whenObject(objectInEitherCase(roleDetails))

const readMember = whenObject(
  objectInEitherCase<SportsMemberDetails>((field) => ({
    ...roleDetails(field),
    currentMentorId: readId(field, 'currentMentorId'),
    currentMentorName: field('currentMentorName', filledText, null),
  })),
)

/** Without an object, there is no relationship. An unknown status becomes `unavailable`, which allows nothing. */
const readRelationship: JsonReader<WorkspaceRelationship> = (value, name) =>
  whenObject(
    object((field) => {
      const told = field('status', filledText, null)?.toLowerCase()
      const status = relationshipStatuses.find((known) => known.toLowerCase() === told)
      return relationshipOf(status ?? 'unavailable', {
        requestedAt: field('requestedAtUtc', orNull(dateTime), null),
        requestId: readId(field, 'requestId'),
        relationshipId: readId(field, 'relationshipId'),
        sendAllowed: readTruth(field, 'canSendRequest'),
      })
    }),
  )(value, name) ?? relationshipOf('none')

/** The ids are those of the request, because the answer may lack them. */
export const readSportsProfile = ({ userId, categoryId }: { userId: string; categoryId: string }) =>
  enveloped(
    objectInEitherCase<SportsWorkspaceProfile>((root) => {
      const user = root('publicUser', part)
      const sports = root('sports', part)
      if (user('isDeleted', isTrue)) {
        const toldId = readId(root, 'userId') ?? readId(sports, 'userId')
        if (toldId !== userId) throw new Error('Unexpected deleted profile identity.')
        return { ...withoutDetails({ userId, categoryId }), isDeleted: true }
      }
      const relationships = sports('relationships', orNull(part), null) ?? root('relationships', part)
      return {
        userId,
        categoryId,
        categoryName: sports('categoryName', filledText, null) ?? root('categoryName', filledText, null),
        isDeleted: false,
        bio: user('bio', filledText, null) ?? root('bio', filledText, null),
        supplementary: root('supplementary', whenObject(readVisibleProfile), null),
        supplementaryUnavailable: root('supplementaryUnavailable', isTrue),
        member: sports('member', readMember, null) ?? root('member', readMember, null),
        mentor: sports('mentor', readMentor, null) ?? root('mentor', readMentor, null),
        relationships: {
          coaching: relationships('coaching', readRelationship),
          student: relationships('student', readRelationship),
        },
      }
    }),
    'data',
  )

export function sportsProfileToJson({ experienceStartedAt, ...edit }: SportsProfileEdit) {
  return {
    categoryId: edit.categoryId,
    role: edit.role,
    // Sent without a time zone, so that the service does not move the day.
    experienceStartedAtUtc: `${localDay(experienceStartedAt)}T00:00:00.000`,
    headline: edit.headline,
    honors: edit.honors
      .map(({ title, description, year }) => ({ title: title.trim(), description: description.trim(), year }))
      .filter(({ title }) => title !== ''),
    // This type lets the compiler report fields that can be edited, but are missing here.
  } satisfies Record<keyof typeof edit | 'experienceStartedAtUtc', unknown>
}
