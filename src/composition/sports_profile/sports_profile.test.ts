import { expect, it } from 'vitest'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { settleRequestsOf } from '@/application/sports_profile/settle_request_use_cases'
import { runningServices } from '@/composition/test/running_services'
import { trainingPhone } from '@/composition/test/training_phone'
import { forAccount } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { RelationshipChangedEvent } from '@/domain/sports_profile/relationship_changed_event'
import { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'
import { SportsProfileCubit } from '@/presentation/features/sports_profile/profile/sports_profile_cubit'
import type { RelationshipReport } from '@/presentation/features/sports_profile/relationship/relationship_report'
import { SportsProfileSettingsCubit } from '@/presentation/features/sports_profile/settings/sports_profile_settings_cubit'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'
import { secondCoach } from '../../../local_services/people/training'
import * as sportsProfiles from './sports_profile_services'

const running = runningServices()

const { id: categoryId } = bodybuilding

/** Opens somebody's sports profile on the phone of the athlete. */
async function lookAt(person: { id: string }) {
  const { services, ask } = await trainingPhone(running, athlete)
  await services.begin([sportsProfiles])
  const profiles = services.get(WorkspaceProfileRepository)
  const cubit = new SportsProfileCubit(
    person.id,
    { categoryId, role: null },
    {
      profiles: forAccount(athlete.id, profiles),
      sports: { getDirectory: async () => success([]) },
      settle: settleRequestsOf(athlete.id, profiles),
    },
  )
  const reports: RelationshipReport[] = []
  cubit.effects.subscribe((report) => reports.push(report))
  const changes: RelationshipChangedEvent[] = []
  services
    .get(DomainEventStream)
    .on(RelationshipChangedEvent)
    .subscribe((event) => changes.push(event))
  await cubit.load()
  const statusOf = () => cubit.state.profile?.relationships.coaching.status
  return { cubit, reports, changes, statusOf, ask }
}

it('checks what has happened when an answer was lost, and does nothing twice', async () => {
  const { cubit, reports, changes, statusOf } = await lookAt(coach)
  const { faults, received } = running.services
  expect(statusOf()).toBe('active')

  faults.order({ method: 'POST', path: '*/relationships/*/end', answer: 'lost' })
  await cubit.end('coaching')
  expect([statusOf(), reports]).toEqual(['none', []])
  expect(changes).toEqual([new RelationshipChangedEvent(athlete.id, categoryId)])

  faults.order({ method: 'POST', path: '*/relationship-requests', answer: 'lost' })
  await cubit.sendRequest('coaching')
  expect([statusOf(), reports]).toEqual(['outgoingPending', []])
  faults.order({ method: 'POST', path: '*/cancel', answer: 'lost' })
  await cubit.answer('coaching', 'cancelled')
  expect([statusOf(), reports]).toEqual([
    'cancelled',
    [{ type: 'success', messageKey: 'label.request_cancelled' }],
  ])
  expect(received.find('POST', '*/sports/relationship-requests*')).toHaveLength(2)
})

it('finds the request whose answer was lost, even if the service lists 20 others first', async () => {
  const { ask } = await lookAt(coach)
  const { faults } = running.services
  const path = '*/relationship-requests'
  faults.order({ method: 'POST', path, answer: 'lost' })
  const sent = { id: 'r1', receiverId: friend.id, status: 'Pending' }
  for (const body of [Array(20).fill({ ...sent, receiverId: coach.id }), [sent]])
    faults.order({ method: 'GET', path, answer: { status: 200, body } })
  const request = { targetUserId: friend.id, categoryId, type: 'coaching' } as const
  const relationship = ask(WorkspaceProfileRepository, (profiles) =>
    profiles.sendRelationshipRequest(request),
  )
  await expect(relationship).resolves.toMatchObject({ status: 'outgoingPending', requestId: 'r1' })
})

it('says why a second coach cannot be accepted yet, and keeps the request', async () => {
  const { cubit, reports, changes, statusOf } = await lookAt(secondCoach)
  await cubit.answer('coaching', 'accepted')
  expect(reports).toMatchObject([{ type: 'blocked', status: { currentMentorId: coach.id } }])
  expect([statusOf(), changes]).toEqual(['incomingPending', []])
})

it('stores the day on which somebody started with a sport', async () => {
  const { ask } = await lookAt(coach)
  const edit = { experienceStartedAt: new Date(2020, 2, 21), headline: 'Every day', honors: [] }
  await ask(WorkspaceProfileRepository, (profiles) =>
    profiles.upsertProfile({ ...edit, categoryId, role: 'member' }),
  )
  const own = await ask(WorkspaceProfileRepository, (profiles) => profiles.getMyProfile(categoryId))
  expect(own?.member).toMatchObject(edit)
})

it('the settings name the coach of an athlete who has not written anything yet', async () => {
  const { services } = await trainingPhone(running, athlete)
  await services.begin([sportsProfiles])
  running.services.faults.order({ method: 'GET', path: '*/sports/profiles/me/*', answer: { status: 404 } })
  const profiles = forAccount(athlete.id, services.get(WorkspaceProfileRepository))
  const workspace = { categoryId, role: 'member' } as const
  const cubit = new SportsProfileSettingsCubit(athlete.id, workspace, profiles, async () => true)
  await cubit.load()
  expect(cubit.state).toMatchObject({ status: 'ready', details: null, coach: { currentMentorId: coach.id } })
})
