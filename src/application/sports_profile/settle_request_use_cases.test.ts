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

/** The statuses that the service tells one after the other, and what it answers to the change. */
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
  ['free', [{}], undefined, 'done', 1],
  ['has a coach', [{ currentMentorId: 'coach' }], undefined, 'blocked', 0],
  ['work together already', [{ hasActivePair: true }], undefined, 'blocked', 0],
  ['has not paid', [{ canAccept: false }], undefined, 'sports.relationship.subscription_required', 0],
  ['somebody was faster', [{ status: 'cancelled' }], undefined, 'alreadyHandled', 0],
  ['a state of another time', [{ status: 'unavailable' }], undefined, 'errors.server', 0],
  ['another request', [{ requestId: 'other' }], undefined, 'errors.server', 0],
  ['no athlete', [{ studentId: '' }], undefined, 'errors.server', 0],
  ['another coach in between', [{}, { currentMentorId: 'coach' }], hasCoach, 'blocked', 1],
  ['that coach has gone again', [{}, {}], hasCoach, 'sports.relationship.active_coach_exists', 1],
  ['lost answer', [{}, { status: 'accepted', hasActivePair: true }], lost, 'done', 1],
  ['answer of a gateway', [{}, { status: 'accepted' }], new ServerFailure(), 'done', 1],
  ['lost question', [{}, {}], lost, 'errors.network', 1],
  ['lost network', [{}, lost], lost, 'errors.network', 1],
])('accepting: %s', async (_, statuses, answer, outcome, sent) => {
  const profiles = service(statuses, answer)
  const accept = new AcceptWorkspaceRelationshipRequestUseCase(profiles)
  const params = { requestId: 'request', categoryId: 'sport', isCurrent: () => true }
  const result = await accept.call('me', params)
  expect(result.ok ? result.value.outcome : result.failure.messageKey).toBe(outcome)
  expect(profiles.sent).toHaveLength(sent)
})

it('accepts nothing for somebody who has gone away meanwhile', async () => {
  const profiles = service([{}])
  const accept = new AcceptWorkspaceRelationshipRequestUseCase(profiles)
  let isCurrent = true
  const accepting = accept.call('me', { requestId: 'r', categoryId: 'sport', isCurrent: () => isCurrent })
  isCurrent = false
  expect(await accepting).toEqual(failed(new NetworkFailure('errors.network.cancelled')))
  expect(profiles.sent).toEqual([])
})

it.each<[what: string, statuses: Told[], answer: Failure | undefined, outcome: string]>([
  ['taken', [], undefined, 'done'],
  ['lost answer', [{ status: 'rejected' }], lost, 'done'],
  ['cancelled before', [{ status: 'cancelled' }], new ValidationFailure(), 'alreadyHandled'],
  ['still open', [{}], lost, 'errors.network'],
])('rejecting: %s', async (_, statuses, answer, outcome) => {
  const decline = new DeclineWorkspaceRelationshipRequestUseCase(service(statuses, answer))
  const result = await decline.call('me', { requestId: 'request', answer: 'rejected' })
  expect(result.ok ? result.value.outcome : result.failure.messageKey).toBe(outcome)
})
