import { expect, it } from 'vitest'
import { NetworkFailure, UnansweredFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { type SportsWorkspaceProfile, withoutDetails } from '@/domain/sports_profile/sports_workspace_profile'
import {
  relationshipOf,
  SportsWorkspaceRelationshipPolicy,
  type WorkspaceRelationship,
} from '@/domain/sports_profile/workspace_relationship'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { SportsProfileCubit } from './sports_profile_cubit'

const stranger = (categoryId: string): SportsWorkspaceProfile => ({
  ...withoutDetails({ userId: 'coach', categoryId }),
  relationships: { coaching: relationshipOf('none'), student: relationshipOf('none') },
})

/** Opens a coach's profile in one of two sports. Its requests wait until the test answers them. */
function open() {
  const reading = new HeldOperation<string, SportsWorkspaceProfile>()
  const sending = new HeldOperation<object, WorkspaceRelationship>()
  const cubit = new SportsProfileCubit(
    'coach',
    { categoryId: 'swimming', role: null },
    {
      profiles: {
        getProfile: (_, categoryId) => reading.call(categoryId),
        sendRelationshipRequest: sending.call,
        endRelationship: async () => success(),
      },
      sports: { getDirectory: async () => success([]) },
      settle: async () => success({ outcome: 'done' }),
    },
  )
  const reports: unknown[] = []
  cubit.effects.subscribe((report) => reports.push(report))
  const answer = (told: Result<SportsWorkspaceProfile>) => reading.answer(told)
  return { cubit, reading, sending, reports, answer }
}

it('shows the sport that was chosen last, whichever answer comes last', async () => {
  const { cubit, answer } = open()
  void cubit.load()
  void cubit.showSport('running')
  await answer(success(stranger('swimming')))
  expect(cubit.state.profile).toBeNull()
  await answer(success(stranger('running')))
  expect(cubit.state).toMatchObject({ isLoading: false, profile: { categoryId: 'running' } })
})

it('sends a request once, and does not report its result after a change to another sport', async () => {
  const { cubit, answer, sending, reports } = open()
  void cubit.load()
  await answer(success(stranger('swimming')))
  void cubit.sendRequest('coaching')
  void cubit.sendRequest('coaching')
  expect(sending.calls).toHaveLength(1)

  void cubit.showSport('running')
  await sending.answer(failed(new NetworkFailure()))
  await answer(success(stranger('running')))
  expect([cubit.state.isActing, reports]).toEqual([false, []])
})

it('shows whether a request without an answer was made, even if the page is loaded again at that moment', async () => {
  const { cubit, answer, sending, reports } = open()
  void cubit.load()
  await answer(success(stranger('swimming')))
  void cubit.sendRequest('coaching')
  await sending.answer(failed(new UnansweredFailure()))
  void cubit.load()
  const { relationships, ...rest } = stranger('swimming')
  const asked = { ...rest, relationships: { ...relationships, coaching: relationshipOf('outgoingPending') } }
  await answer(success(asked))
  await answer(success(asked))
  expect([cubit.state.isActing, cubit.state.profile]).toEqual([false, asked])
  expect(reports).toMatchObject([{ messageKey: 'errors.network.unanswered' }])
})

it('offers no new request after a relationship was ended, until the service has answered', async () => {
  const { cubit, answer } = open()
  void cubit.load()
  const { relationships, ...rest } = stranger('swimming')
  const coaching = relationshipOf('active', { relationshipId: 'r' })
  await answer(success({ ...rest, relationships: { ...relationships, coaching } }))
  void cubit.end('coaching')
  await expect.poll(() => cubit.state.profile?.relationships.coaching.status).toBe('none')
  const decision = SportsWorkspaceRelationshipPolicy.decide({
    isSelf: false,
    relationships: cubit.state.profile?.relationships ?? {},
    targetRoles: new Set(['mentor']),
    viewerRoles: new Set(['member']),
  })
  expect(decision.stage).toBe('none')
})

it('keeps the profile on screen if it cannot be refreshed', async () => {
  const { cubit, answer, reports } = open()
  void cubit.load()
  await answer(failed(new NetworkFailure()))
  expect(cubit.state.failure).toEqual(new NetworkFailure())
  void cubit.load()
  await answer(success(stranger('swimming')))
  void cubit.load()
  await answer(failed(new NetworkFailure()))
  expect(cubit.state).toMatchObject({ failure: null, profile: { categoryId: 'swimming' } })
  expect(reports).toEqual([{ type: 'error', messageKey: 'errors.network' }])
})
