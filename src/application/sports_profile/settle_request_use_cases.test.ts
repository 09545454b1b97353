import { expect, it } from 'vitest'
import { type Failure, NetworkFailure, ServerFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { RequestAcceptanceStatus } from '@/domain/sports_profile/relationship_request'
import {
  AcceptWorkspaceRelationshipRequestUseCase,
  DeclineWorkspaceRelationshipRequestUseCase,
} from './settle_request_use_cases'

type Told = Partial<RequestAcceptanceStatus> | Failure

const lost = new NetworkFailure()
const hasCoach = new ValidationFailure('sports.relationship.active_coach_exists')

/** Fakes a service that returns these statuses one after another, and answers changes with the failure `answer`. */
function service(statuses: Told[], answer?: Failure) {
  const sent: string[] = []
  const change = async () => {
    sent.push('change')
    return answer ? failed(answer) : success()
  }
  return {
    sent,
    acceptRequest: change,
    rejectRequest: change,
    cancelRequest: change,
    async getRequestAcceptanceStatus(requestId: string) {
      const told = statuses.shift() ?? new ServerFailure()
      if ('messageKey' in told) return failed(told)
      const known = { requestId, categoryId: 'sport', studentId: 'athlete', currentMentorId: null }
      return success({ ...known, status: 'pending', canAccept: true, hasActivePair: false, ...told } as const)
    },
  }
}

it.each<[what: string, statuses: Told[], answer: Failure | undefined, outcome: string, sent: number]>([
  ['nothing prevents it', [{}], undefined, 'done', 1],
  ['the athlete has a coach', [{ currentMentorId: 'coach' }], undefined, 'blocked', 0],
  ['both work together already', [{ hasActivePair: true }], undefined, 'blocked', 0],
  ['without a membership', [{ canAccept: false }], undefined, 'sports.relationship.subscription_required', 0],
  ['it was cancelled before', [{ status: 'cancelled' }], undefined, 'alreadyHandled', 0],
  ['unknown status', [{ status: 'unavailable' }], undefined, 'errors.server', 0],
  ['status of another request', [{ requestId: 'other' }], undefined, 'errors.server', 0],
  ['status without an athlete', [{ studentId: '' }], undefined, 'errors.server', 0],
  ['the athlete gets a coach meanwhile', [{}, { currentMentorId: 'coach' }], hasCoach, 'blocked', 1],
  ['refused for a coach who has left', [{}, {}], hasCoach, 'sports.relationship.active_coach_exists', 1],
  ['accepted, but the answer is lost', [{}, { status: 'accepted', hasActivePair: true }], lost, 'done', 1],
  ['accepted, but a gateway answers', [{}, { status: 'accepted' }], new ServerFailure(), 'done', 1],
  ['the service never gets it', [{}, {}], lost, 'errors.network', 1],
  ['the network fails', [{}, lost], lost, 'errors.network', 1],
])('accepting a request: %s', async (_, statuses, answer, outcome, sent) => {
  const profiles = service(statuses, answer)
  const accept = new AcceptWorkspaceRelationshipRequestUseCase(profiles)
  const params = { requestId: 'request', categoryId: 'sport', isCurrent: () => true }
  const result = await accept.call('me', params)
  expect(result.ok ? result.value.outcome : result.failure.messageKey).toBe(outcome)
  expect(profiles.sent).toHaveLength(sent)
})

it('does not accept a request if the result is no longer wanted', async () => {
  const profiles = service([{}])
  const accept = new AcceptWorkspaceRelationshipRequestUseCase(profiles)
  let isCurrent = true
  const accepting = accept.call('me', { requestId: 'r', categoryId: 'sport', isCurrent: () => isCurrent })
  isCurrent = false
  expect(await accepting).toEqual(failed(new NetworkFailure('errors.network.cancelled')))
  expect(profiles.sent).toEqual([])
})

it.each<[what: string, statuses: Told[], answer: Failure | undefined, outcome: string]>([
  ['nothing prevents it', [], undefined, 'done'],
  ['rejected, but the answer is lost', [{ status: 'rejected' }], lost, 'done'],
  ['it was cancelled before', [{ status: 'cancelled' }], new ValidationFailure(), 'alreadyHandled'],
  ['the service never gets it', [{}], lost, 'errors.network'],
])('rejecting a request: %s', async (_, statuses, answer, outcome) => {
  const decline = new DeclineWorkspaceRelationshipRequestUseCase(service(statuses, answer))
  const result = await decline.call('me', { requestId: 'request', answer: 'rejected' })
  expect(result.ok ? result.value.outcome : result.failure.messageKey).toBe(outcome)
})
