import { NEVER } from 'rxjs'
import { expect, it } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { AssignmentFilter } from '@/domain/workout/assignments/workout_assignment_repository'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { HttpClientImpl } from '@/infrastructure/http/http_client_impl'
import { fakeService } from '@/infrastructure/http/test/fake_service'
import { HttpEngine } from '@/platform/http/http_engine'
import { StoredAnswers } from '../offline/stored_answers'
import { documentKeys, WorkoutDocumentDao } from '../offline/workout_document_dao'
import { PreparedAssignments } from './prepared_assignments'
import { readAssignmentPage } from './workout_assignment_dto'
import { WorkoutAssignmentRemoteDataSource } from './workout_assignment_remote_data_source'
import { createWorkoutAssignmentRepository } from './workout_assignment_repository'

const { http, changes, check } = fakeService()
const noNetwork = new HttpClientImpl(
  new HttpEngine(),
  { isAvailable: false, onConnectivityChanged: NEVER },
  { languageCode: 'fa' },
  { hear: () => {} },
)
const guard = new DefaultGuard({ capture: () => undefined })
const database = openMemoryAppDatabase()
const documents = new WorkoutDocumentDao(database)

function through(client: AppHttpClient) {
  const remote = new WorkoutAssignmentRemoteDataSource(client, changes)
  const answers = new StoredAnswers(documents, guard)
  const prepared = new PreparedAssignments(database)
  return createWorkoutAssignmentRepository(remote, answers, prepared, guard)
}

async function list(client: AppHttpClient, filter: Partial<AssignmentFilter> = {}) {
  const all = {
    categoryId: 'c1',
    athleteId: null,
    status: null,
    includeArchived: false,
    includeHistory: false,
  }
  const result = await AccountContext.run('me', () =>
    through(client).list({ ...all, excludeSelfAssigned: false, ...filter }, null),
  )
  return result.ok
    ? result.value.items.map(({ id, offlineReady }) => (offlineReady ? `${id} ready` : id))
    : result.failure.name
}

it('when offline, returns the matching part of a longer stored list, and tells which assignments can be trained', async () => {
  await check({
    call: () => AccountContext.run('me', () => through(http).get('a1')),
    request: 'GET /fitness/api/v1/Workouts/assignments/a1',
    answer: { data: { id: 'a1', status: 'Active', canExecute: true, sessions: [{ id: 's1' }] } },
    result: expect.objectContaining({ ok: true }),
  })
  const unpaid = { id: 'a2', status: 'PendingPayment', canExecute: false, sessions: [] }
  await documents.save('me', documentKeys.assignment('a2'), unpaid)
  await check({
    call: () => list(http),
    request: 'GET /fitness/api/v1/Workouts/assignments?categoryId=c1&page=1&pageSize=20',
    answer: {
      items: [
        { id: 'a1', athleteId: 'me' },
        { id: 'a2', athleteId: 'me', isSelfAssigned: true },
        { id: 'a3', athleteId: 'other' },
      ],
    },
    result: ['a1 ready', 'a2', 'a3'],
  })
  expect(await list(noNetwork, { excludeSelfAssigned: true })).toEqual(['a1 ready', 'a3'])
  expect(await list(noNetwork, { athleteId: 'me' })).toEqual(['a1 ready', 'a2'])
  expect(await list(noNetwork, { athleteId: 'other' })).toBe('NetworkFailure')
})

it('changes an archived assignment in the stored lists, even if the service has written "Id" for "id"', async () => {
  const key = documentKeys.assignments(['c2', null, false, false, 1, 20, null, null])
  await documents.save('me', key, { Items: [{ Id: 'b1', IsArchived: false }, { Id: 'b2' }] })
  await check({
    call: () => AccountContext.run('me', () => through(http).setArchived('b1', true)),
    request: 'POST /fitness/api/v1/Workouts/assignments/b1/archive',
    answer: {},
    result: expect.objectContaining({ ok: true }),
  })
  expect(readAssignmentPage(await documents.get('me', key)).items).toMatchObject([
    { id: 'b1', isArchived: true },
    { id: 'b2', isArchived: false },
  ])
})

it('keeps an assignment cancelled when it is restored, even if an older stored list has it as active', async () => {
  const keyOf = (includeArchived: boolean) =>
    documentKeys.assignments(['c3', null, includeArchived, false, 1, 20, null, null])
  const [older, newer] = [keyOf(false), keyOf(true)]
  await documents.save('me', older, { items: [{ id: 'd1', status: 'Active', isArchived: true }] })
  await documents.save('me', newer, { items: [{ id: 'd1', status: 'Cancelled', isArchived: true }] })
  await check({
    call: () => AccountContext.run('me', () => through(http).setArchived('d1', false)),
    request: 'POST /fitness/api/v1/Workouts/assignments/d1/restore',
    answer: {},
    result: expect.objectContaining({ ok: true }),
  })
  for (const key of [older, newer]) {
    const { items } = readAssignmentPage(await documents.get('me', key))
    expect(items).toMatchObject([{ status: 'cancelled', isArchived: false }])
  }
})
