import { expect, it } from 'vitest'
import { block, row, section, session, set } from '@/domain/workout/programs/test/sample_program'
import type { ProgramContent } from '@/domain/workout/programs/workout_program'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { WorkoutLibraryScope } from './workout_library_scope'
import { WorkoutProgramRemoteDataSource } from './workout_program_remote_data_source'

const { http, changes, check } = fakeService()
const library = new WorkoutLibraryScope({
  getCachedWorkspaces: (accountId) =>
    accountId === 'me'
      ? [
          { categoryId: 'c1', groupId: 'g1' },
          { categoryId: 'c2', groupId: null },
        ]
      : [],
})
const programs = new WorkoutProgramRemoteDataSource(http, library, changes)

const content: ProgramContent = {
  name: ' Strength ',
  description: '',
  scheduleType: 'Weekly',
  intervalDays: 3,
  repeatWeeks: 8,
  rotationCount: null,
  sessions: [session('s1', section('a', {}, block('b', {}, set('x', row('r1', { targetType: 'amrap' })))))],
}

const read = {
  id: 'p1',
  categoryId: '',
  groupId: null,
  version: 'v2',
  name: '',
  description: '',
  status: 'unknown',
  sessions: [],
  sessionCount: null,
  assignmentCount: 0,
  isArchived: false,
  isLocked: false,
  scheduleType: 'Flexible',
  intervalDays: null,
  repeatWeeks: null,
  rotationCount: null,
}
const filter = { categoryId: 'c1', query: '', isArchived: false, isAssignable: true }
const stale = { id: 'p1', version: 'v1' }

it.each<ClientCase>([
  {
    call: () => programs.list(filter, 'next'),
    request:
      'GET /fitness/api/v1/Workouts/programs/assignable?groupId=g1&pageSize=20&allPrograms=false&archived=false&query=&cursor=next',
    answer: { data: { items: [{ Id: 'p1', Version: 'v2', Status: 'ACTIVE', assignmentCount: '12' }] } },
    result: { items: [{ ...read, categoryId: 'c1', status: 'active', assignmentCount: 12 }], next: null },
  },
  {
    call: () => programs.list({ ...filter, categoryId: 'c2' }, null),
    error: 'workspace.catalog_not_ready',
  },
  {
    call: () => programs.rename(stale, 'New'),
    request: 'PATCH /fitness/api/v1/Workouts/programs/p1/name',
    body: { name: 'New', version: 'v1' },
    status: 409,
    answer: { code: 'CONCURRENT_UPDATE' },
    error: 'workout.program.stale_version',
  },
  {
    call: () => programs.setArchived(stale, true),
    request: 'PATCH /fitness/api/v1/Workouts/programs/p1/archive',
    body: { isArchived: true, version: 'v1' },
    status: 404,
    answer: {},
    error: 'workout.program.deleted',
  },
  {
    call: () => programs.clone({ id: 'p1', name: 'Strength', categoryId: 'c1' }),
    request: 'POST /fitness/api/v1/Workouts/programs/p1/clone',
    status: 404,
    answer: {},
    error: 'workout.program.deleted',
  },
  {
    call: () => programs.delete('p1'),
    request: 'DELETE /fitness/api/v1/Workouts/programs/p1',
    status: 404,
    answer: {},
    result: undefined,
  },
  {
    call: () => programs.update(stale, { ...content, sessions: [] }),
    request: 'PUT /fitness/api/v1/Workouts/programs/p1',
    body: {
      version: 'v1',
      name: 'Strength',
      description: null,
      sessions: [],
      status: 'Active',
      scheduleType: 'Weekly',
      intervalDays: null,
      weeklyDays: null,
      repeatWeeks: 8,
      rotationCount: null,
    },
    answer: { id: 'p1', version: 'v2', scheduleType: '' },
    result: read,
  },
  {
    call: () =>
      programs.update(stale, {
        ...content,
        sessions: [session('s', section('a', {}, block('b', { roundsCount: 101 })))],
      }),
    error: 'workout.ai.error.budget',
  },
  {
    call: () => programs.listRecipients({ id: 'p1', categoryId: 'c1' }, 2),
    request: 'GET /fitness/api/v1/Workouts/programs/p1/recipients?page=2&categoryId=c1',
    answer: [{ assignmentId: 'a1', athleteId: 'u1', status: 'Canceled' }, 7],
    result: {
      items: [
        { assignmentId: 'a1', athleteId: 'u1', status: 'cancelled', amount: null, isSelfAssigned: false },
      ],
      next: null,
    },
  },
])('$request $error', check)

it('sends the content of a program, and files it under the group of its category', async () => {
  await check({
    call: () => programs.create('c1', content, { id: 'd1', isRestored: false, originalId: null }),
    request: 'POST /fitness/api/v1/Workouts/programs',
    body: expect.objectContaining({
      groupId: 'g1',
      sessions: [
        {
          ...{ name: 's1', orderIndex: 0, weekOffset: 0, scheduleType: 'Weekly', intervalDays: null },
          dayOfWeek: null,
          sections: [
            {
              ...{ name: 'a', orderIndex: 0, restAfterSectionSeconds: 0 },
              blocks: [
                {
                  ...{ orderIndex: 0, name: null, roundsCount: 1 },
                  ...{ restAfterRoundSeconds: 0, restAfterGroupSeconds: 0 },
                  sets: [
                    {
                      orderIndex: 0,
                      rows: [
                        {
                          ...{
                            orderIndex: 0,
                            movementId: 'movement-r1',
                            targetType: 'amrap',
                            loadType: 'none',
                          },
                          ...{ targetValue: null, targetRepMin: null, targetRepMax: null, loadValue: null },
                          ...{ targetRpe: null, targetRir: null, restSeconds: null, notes: null },
                        },
                      ],
                    },
                  ],
                },
              ],
            },
          ],
        },
      ],
    }),
    answer: { id: 'p1', categoryId: 'other', version: 'v2' },
    result: { ...read, categoryId: 'c1' },
  })
})
