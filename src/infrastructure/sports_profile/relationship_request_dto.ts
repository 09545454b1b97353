/*
 * Reads relationship requests and their acceptance status from the service's JSON, and shows a
 * request from the viewpoint of one participant. Reading is lenient: missing IDs and texts become
 * empty, and an unknown status becomes "unavailable". The strict part is `requestSeenBy`, which
 * drops each record that doesn't fit the viewer and the query.
 */
import {
  dateTime,
  enveloped,
  envelopedList,
  filledText,
  list,
  object,
  objectInEitherCase,
  orNull,
} from '@/core/json/json_reader'
import type {
  RequestAcceptanceStatus,
  WorkspaceRelationshipRequest,
} from '@/domain/sports_profile/relationship_request'
import type { RelationshipRequestsQuery } from '@/domain/sports_profile/workspace_profile_repository'
import { readId, readTruth } from './sports_profile_dto'

/** A request as the service returns it. `requestSeenBy` converts it to the view of one side. */
interface RelationshipRecord {
  readonly id: string
  readonly studentId: string
  readonly mentorId: string
  readonly requesterId: string
  readonly receiverId: string
  readonly categoryId: string
  /**
   * In lower case, but otherwise whatever word the service sent, so it may be one that this code
   * doesn't know.
   */
  readonly status: string
  readonly requesterName: string
  readonly receiverName: string
  readonly requestedAt: Date | null
  readonly message: string
}

const readRecord = object<RelationshipRecord>((field) => {
  // An empty text stands for a missing ID, so that one incomplete record doesn't make the whole
  // list unreadable.
  const id = (key: string) => readId(field, key) ?? ''
  const words = (key: string) => field(key, filledText, null) ?? ''
  return {
    id: id('id'),
    studentId: id('studentId'),
    mentorId: id('mentorId'),
    requesterId: id('requesterId'),
    receiverId: id('receiverId'),
    categoryId: id('categoryId'),
    status: words('status').toLowerCase(),
    requesterName: words('requesterName'),
    receiverName: words('receiverName'),
    requestedAt: field('requestedAtUtc', orNull(dateTime), null),
    message: words('message'),
  }
})

export const readRelationshipRecord = enveloped(readRecord, 'data')
export const readRelationshipRecords = envelopedList(list(readRecord), 'data')

/** Returns null if the request does not match the query, because the service lists other requests as well. */
export function requestSeenBy(
  viewerId: string,
  { categoryId, role, direction }: RelationshipRequestsQuery,
  record: RelationshipRecord,
): WorkspaceRelationshipRequest | null {
  const isIncoming = direction === 'incoming'
  // The viewer is the receiver of an incoming request and the requester of an outgoing one. The
  // other side is the counterpart.
  const [viewer, counterpart] = isIncoming
    ? [record.receiverId, record.requesterId]
    : [record.requesterId, record.receiverId]
  // Checks the role apart from the direction, since either a mentor or a student can be the one
  // who asks. If a student asks a mentor, the mentor sees the request only with the role "mentor"
  // and the direction "incoming". Its type is then "student", because the counterpart is not the
  // mentor.
  const own = role === 'mentor' ? record.mentorId : record.studentId
  const isMeant =
    record.categoryId === categoryId && own === viewerId && viewer === viewerId && record.status === 'pending'
  if (!isMeant) return null
  return {
    id: record.id,
    counterpartUserId: counterpart,
    counterpartName: isIncoming ? record.requesterName : record.receiverName,
    categoryId,
    type: record.mentorId === counterpart ? 'coaching' : 'student',
    direction,
    requestedAt: record.requestedAt,
    message: record.message,
  }
}

const statuses = ['pending', 'accepted', 'rejected', 'cancelled'] as const

export const readAcceptanceStatus = enveloped(
  objectInEitherCase<RequestAcceptanceStatus>((field) => {
    // Compared in lower case, so "Accepted" is recognized. A missing or unlisted word, such as
    // "expired", ends up as "unavailable".
    const told = field('status', filledText, null)?.toLowerCase()
    // Both flags need a definite true, so a missing one counts as false. `currentMentorId` may
    // stay null, while the other IDs become empty.
    return {
      requestId: readId(field, 'requestId') ?? '',
      categoryId: readId(field, 'categoryId') ?? '',
      studentId: readId(field, 'studentId') ?? '',
      currentMentorId: readId(field, 'currentMentorId'),
      status: statuses.find((status) => status === told) ?? 'unavailable',
      canAccept: readTruth(field, 'canAccept') === true,
      hasActivePair: readTruth(field, 'hasActivePair') === true,
    }
  }),
  'data',
)
