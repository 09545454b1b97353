/*
 * Lets two members of a sport agree to work together: one asks, the other accepts or rejects, the
 * asker may cancel, and either side can end the relationship later. Routes that list or answer
 * requests read them through currentRequests, which first accepts due requests to the friend, so
 * her answer needs no timer. Decisions pass through decide, which checks them, and then settle,
 * which changes the stored request and begins a relationship on acceptance. Requests and
 * relationships are separate tables of the shared state: who coaches whom follows from the
 * relationships, not from accepted requests.
 */
import { randomUUID } from 'node:crypto'
import { digits, fields, nothing, oneOf, uuid } from '../../frame/fields.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { type Frame, readBody, readQuery, type Service } from '../../frame/service.ts'
import { friend } from '../../people/first_people.ts'
import { sports } from '../../people/sports.ts'
import { publicFullNameOf } from '../profile_information.ts'
import { publicProfileOf } from '../profiles.ts'
import { isActiveMember, roles } from '../workspace/memberships.ts'
import { tellOfAnswer, tellOfRequest } from './news.ts'
import { numberedPage } from './pages.ts'
import {
  beginRelationship,
  currentMentorOf,
  isCoached,
  lastRequest,
  type RelationshipRequest,
  relationshipsIn,
  requestsIn,
} from './relationship.ts'

/** In milliseconds: how long after a rejection the same request can be sent again. */
const patience = 86_400_000

/** In milliseconds: how long the friend (Mina) waits before she accepts a request. */
const thinking = 3_000

/**
 * Looks at the latest request of a pair alone. With a rejection settled at 1_000, asking is
 * possible again from 86_401_001, as the comparison is strict. A missing, accepted or cancelled
 * request does not block, so callers must check for an active relationship themselves.
 */
export const mayAskAgain = (frame: Pick<Frame, 'now'>, last: RelationshipRequest | undefined): boolean =>
  last?.status === 'Rejected' ? (last.settledAt ?? 0) + patience < frame.now() : last?.status !== 'Pending'

/** Returns why the request cannot be accepted now; null if it can. */
function obstacleFor(frame: Frame, request: RelationshipRequest): string | null {
  const { studentId, mentorId, categoryId } = request
  // This check comes first because an active pair also gives the athlete a current coach, and the
  // next line would then report the less exact reason.
  if (isCoached(frame.state, request)) return 'sports.relationship.active_pair_exists'
  // Keeps an athlete at one coach per sport, which beginRelationship does not check. It applies on
  // acceptance, not on sending, so several coaches can have pending requests to the same athlete.
  if (currentMentorOf(frame.state, studentId, categoryId)) return 'sports.relationship.active_coach_exists'
  // Both memberships are checked again here, since either may have lapsed after the request was
  // sent.
  const areMembers =
    isActiveMember(frame, studentId, categoryId, roles.member) &&
    isActiveMember(frame, mentorId, categoryId, roles.mentor)
  return areMembers ? null : 'sports.relationship.subscription_required'
}

/**
 * Checks nothing: callers must make sure that the request is pending and, for an acceptance, that
 * obstacleFor returns null. Otherwise a second relationship could begin for the same pair.
 */
function settle(frame: Frame, request: RelationshipRequest, status: 'Accepted' | 'Rejected' | 'Cancelled') {
  // Changes the stored object itself, without a further set on the table. It comes first so that
  // tellOfAnswer receives the request with its new status.
  Object.assign(request, { status, settledAt: frame.now() })
  if (status === 'Accepted') beginRelationship(frame.state, request, frame.now())
  if (status !== 'Cancelled') tellOfAnswer(frame, request)
}

/** Returns all requests. Those that have waited long enough for the friend (Mina) are accepted first, if possible. */
export function currentRequests(frame: Frame): RelationshipRequest[] {
  // The array is a copy, but its elements are the stored requests, so those accepted in the loop
  // appear as accepted in the result.
  const all = [...requestsIn(frame.state).values()]
  for (const request of all) {
    // A request made at 10_000 becomes ready at 13_001.
    const isReady = request.requestedAt + thinking < frame.now() && request.status === 'Pending'
    // The obstacle is looked up anew for each request, so an acceptance earlier in the loop counts
    // for the later ones. If two coaches have asked the friend in one sport, the first is accepted
    // and the second stays pending, to be tried again on the next call.
    if (request.receiverId === friend.id && isReady && obstacleFor(frame, request) === null) {
      settle(frame, request, 'Accepted')
    }
  }
  return all
}

/** Coaches and athletes ask each other to work together, and can stop working together. */
export const relationshipRequests: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame

    const nameOf = (userId: string) =>
      publicFullNameOf(state, userId) ?? publicProfileOf(frame, userId)?.name ?? null

    // Takes settledAt out of the answer and replaces the numeric requestedAt with an ISO string.
    // The message is null because requests do not store one.
    const describe = ({ requestedAt, settledAt, ...request }: RelationshipRequest) => ({
      ...request,
      requesterName: nameOf(request.requesterId),
      receiverName: nameOf(request.receiverId),
      categoryName: sports.find(({ id }) => id === request.categoryId)?.name.fa ?? null,
      message: null,
      requestedAtUtc: new Date(requestedAt).toISOString(),
    })

    // The lookup can itself accept a request to the friend that has become due. Cancelling such a
    // request then meets the status 'Accepted' and is refused with 409.
    const requestFor = (userId: string, id: string | undefined): RelationshipRequest => {
      const request = found(currentRequests(frame).find((one) => one.id === id))
      if (![request.requesterId, request.receiverId].includes(userId)) {
        throw new Refusal('errors.forbidden', 403)
      }
      return request
    }

    /** Accepts, rejects or cancels a request that is still pending. Repeating the same decision changes nothing. */
    const decide = (
      request: RelationshipRequest,
      isAllowed: boolean,
      status: Parameters<typeof settle>[2],
    ) => {
      if (!isAllowed) throw new Refusal('errors.forbidden', 403)
      // Must come before the check for 'Pending': a repeated acceptance would otherwise be
      // refused, although the first one succeeded.
      if (request.status === status) return describe(request)
      if (request.status !== 'Pending') throw new Refusal('sports.relationship.request_rejected', 409)
      // Obstacles matter for acceptance alone. A request can still be rejected or cancelled after
      // a membership has lapsed.
      const obstacle = status === 'Accepted' ? obstacleFor(frame, request) : null
      if (obstacle) throw new Refusal(obstacle, 409)
      settle(frame, request, status)
      return describe(request)
    }

    http.get('/sports/relationship-requests', signedIn, (c) => {
      const { userId } = c.var.session
      const { categoryId, incomingOnly, outgoingOnly, role, page } = readQuery(
        c,
        fields({
          categoryId: uuid,
          incomingOnly: oneOf('true', 'false'),
          role: oneOf('member', 'mentor'),
          outgoingOnly: oneOf('true', 'false'),
          page: digits,
          pageSize: oneOf('20'),
        }),
      )
      // The role tells on which side of the pair the user must stand. Since nobody can send a
      // request to themselves, 'true' for both incomingOnly and outgoingOnly leaves nothing.
      const shown = currentRequests(frame).filter(
        (one) =>
          one.categoryId === categoryId &&
          (role === 'mentor' ? one.mentorId : one.studentId) === userId &&
          (incomingOnly === 'false' || one.receiverId === userId) &&
          (outgoingOnly === 'false' || one.requesterId === userId),
      )
      // Reversing comes before paging, so that the first page holds the requests added last.
      return c.json(numberedPage(shown.toReversed(), page, 20).map(describe))
    })

    http.post('/sports/relationship-requests', signedIn, (c) => {
      const { userId } = c.var.session
      const { targetUserId, categoryId, targetRole } = readBody(
        c,
        fields({
          targetUserId: uuid,
          categoryId: uuid,
          targetRole: oneOf('mentor', 'member'),
          message: nothing,
        }),
      )
      if (targetUserId === userId) throw new Refusal('errors.validation')
      // The target role belongs to the other person: with 'mentor', the target becomes the coach
      // and the sender the athlete.
      const [mentorId, studentId] = targetRole === 'mentor' ? [targetUserId, userId] : [userId, targetUserId]
      const pair = { mentorId, studentId, categoryId }
      const ownRole = targetRole === 'mentor' ? roles.member : roles.mentor
      if (!isActiveMember(frame, userId, categoryId, ownRole)) {
        throw new Refusal('sports.relationship.subscription_required')
      }
      // A target without an active membership in the wanted role is answered like an unknown user,
      // while the sender's own missing membership has its own message above.
      if (!isActiveMember(frame, targetUserId, categoryId, roles[targetRole])) {
        throw new Refusal('errors.not_found', 404)
      }
      if (isCoached(state, pair)) throw new Refusal('sports.relationship.active_pair_exists', 409)
      // The pair does not say who asked, so this also finds a request that the other person has
      // sent.
      const last = lastRequest(state, pair)
      // The client may repeat its request because the first answer was lost.
      if (last?.status === 'Pending' && last.requesterId === userId) return c.json(describe(last))
      // A request that is still pending here came from the other person. Asking back does not
      // accept it, but is refused with 409.
      if (!mayAskAgain(frame, last)) throw new Refusal('sports.relationship.request_rejected', 409)
      const request: RelationshipRequest = {
        ...pair,
        id: randomUUID(),
        requesterId: userId,
        receiverId: targetUserId,
        status: 'Pending',
        requestedAt: now(),
        settledAt: null,
      }
      requestsIn(state).set(request.id, request)
      tellOfRequest(frame, request)
      return c.json(describe(request))
    })

    http.get('/sports/relationship-requests/:requestId/acceptance-status', signedIn, (c) => {
      const request = requestFor(c.var.session.userId, c.req.param('requestId'))
      const { id, categoryId, studentId, status } = request
      // The value canAccept depends on the request and the memberships, not on who is asking. The
      // requester sees the same value, though only the receiver may accept.
      return c.json({
        requestId: id,
        categoryId,
        studentId,
        currentMentorId: currentMentorOf(state, studentId, categoryId),
        status,
        canAccept: status === 'Pending' && obstacleFor(frame, request) === null,
        hasActivePair: isCoached(state, request),
      })
    })

    http.post('/sports/relationship-requests/:requestId/accept', signedIn, (c) => {
      const request = requestFor(c.var.session.userId, c.req.param('requestId'))
      return c.json(decide(request, request.receiverId === c.var.session.userId, 'Accepted'))
    })

    http.post('/sports/relationship-requests/:requestId/reject', signedIn, (c) => {
      const request = requestFor(c.var.session.userId, c.req.param('requestId'))
      return c.json(decide(request, request.receiverId === c.var.session.userId, 'Rejected'))
    })

    http.post('/sports/relationship-requests/:requestId/cancel', signedIn, (c) => {
      const request = requestFor(c.var.session.userId, c.req.param('requestId'))
      return c.json(decide(request, request.requesterId === c.var.session.userId, 'Cancelled'))
    })

    http.post('/sports/relationships/:relationshipId/end', signedIn, (c) => {
      const { userId } = c.var.session
      const relationship = found(relationshipsIn(state).get(c.req.param('relationshipId')))
      const { id, mentorId, studentId, categoryId, startedAt } = relationship
      if (userId !== mentorId && userId !== studentId) throw new Refusal('errors.forbidden', 403)
      // Keeps the first end time if either side ends the relationship again. From here on,
      // activeRelationship no longer finds it, and the athlete can take another coach.
      relationship.endedAt ??= now()
      // A relationship does not record who had asked for it, so the athlete is named as the
      // requester to fit the shape of a request.
      const [requesterId, receiverId] = [studentId, mentorId]
      const pair = { mentorId, studentId, categoryId }
      // 'Ended' is not a status of requests, so it follows the spread and overrides 'Accepted'.
      // The id is that of the relationship, and requestedAtUtc is its start.
      return c.json({
        ...describe({
          ...pair,
          id,
          requesterId,
          receiverId,
          status: 'Accepted',
          requestedAt: startedAt,
          settledAt: startedAt,
        }),
        status: 'Ended',
      })
    })
  },
}
