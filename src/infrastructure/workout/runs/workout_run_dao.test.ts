/*
 * Runs the DAO's SQL against an in-memory database, opened anew before each test so that no run or
 * document leaks into the next one. Runs come from `createWorkoutRun`, which works from the
 * assignment stored beforehand, and then go through start, advance, finish, settle and
 * acknowledge. This order matters, because the statements check the status and the number of
 * finished stages. Expectations read the result back through the DAO or straight from the table.
 */
import { beforeEach, expect, it } from 'vitest'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { documentKeys, WorkoutDocumentDao } from '../offline/workout_document_dao'
import { WorkoutRunDao } from './workout_run_dao'
import { createWorkoutRun } from './workout_run_work'

/**
 * Only `squat` occurs in a row of the session `legs`. The first test therefore expects a basis
 * with the squat maximum alone, although `press` is given here too.
 */
const assignment = {
  canExecute: true,
  bodyWeightKg: 80,
  oneRepMaxes: { squat: 100, press: 60 },
  sessions: [
    { id: 'arms' },
    {
      id: 'legs',
      sections: [
        {
          blocks: [
            {
              roundsCount: 3,
              sets: [{ rows: [{ id: 'r1', movementId: 'squat', loadType: 'Percentage1RM', loadValue: 70 }] }],
            },
          ],
        },
      ],
    },
  ],
}
const legs = { assignmentId: 'a1', sessionId: 'legs' }
const now = new Date('2025-03-01T10:00:00Z')
const clocks = { device: now.getTime(), counted: 0, startId: 'a', ahead: 0, toldAt: now.getTime() }

let database: AppDatabase
let documents: WorkoutDocumentDao
let runs: WorkoutRunDao

beforeEach(async () => {
  database = openMemoryAppDatabase()
  documents = new WorkoutDocumentDao(database)
  runs = new WorkoutRunDao(database)
  await documents.save('me', documentKeys.assignment('a1'), assignment)
})

/**
 * Resolves to the id of the run to train, which may be an earlier one that is still open, or to
 * null if none can begin.
 */
const create = (id: string, executionOrdinal = 1, key = legs) =>
  database.perform(createWorkoutRun, {
    accountId: 'me',
    preview: { ...key, id, executionOrdinal, warnings: [], suggestedDate: null },
    now,
  })

/** Creates a run and does all of its three stages. */
async function train(id: string) {
  await create(id)
  await runs.start('me', id, clocks)
  // Awaited one by one, because each call has to name the number of stages finished so far: 0,
  // then 1, then 2.
  for (const completed of [0, 1, 2]) await runs.advance('me', id, completed, `after ${completed}`)
  return runs.finish('me', id, { totalStages: 3, notes: '', clocks })
}

const answerFor = (id: string, executionOrdinal: number) => ({
  ...{ id, assignmentId: 'a1', assignedWorkoutSessionId: 'legs' },
  ...{ executionOrdinal, status: 'Completed', completedStages: 3, totalStages: 3 },
})

/**
 * Sorted by rowid, so the rows stay in the order of creation even when their ordinals change.
 */
const ordinals = () =>
  database.all(
    `SELECT session_id AS id, json_extract(state,'$.executionOrdinal') AS ordinal FROM workout_runs ORDER BY rowid`,
  )

it('continues a run whatever has happened to the stored program', async () => {
  await create('r1')
  await runs.start('me', 'r1', clocks)
  // Replaces the program with one that has no sessions. The run opens all the same, because `open`
  // reads the session from the run's own document and the measurements from its state.
  await documents.save('me', documentKeys.assignment('a1'), { status: 'PendingPayment' })

  expect(await runs.open('me', 'r1')).toMatchObject({
    run: { status: 'inProgress', startedAtUtc: now, syncStatus: 'local' },
    session: { id: 'legs', sections: [{ blocks: [{ roundsCount: 3 }] }] },
    basis: { bodyWeightKg: 80, oneRepMaxes: new Map([['squat', 100]]) },
    position: null,
  })
  // `legs` still has an open run, so its id comes back. `arms` has none, and the stored program no
  // longer offers that session.
  expect(await create('r2')).toBe('r1')
  expect(await create('r3', 1, { assignmentId: 'a1', sessionId: 'arms' })).toBeNull()
})

it('confirms each stage once, together with its position', async () => {
  await create('r1')
  expect(await runs.advance('me', 'r1', 0, 'not started')).toBe(false)
  await runs.start('me', 'r1', clocks)
  expect(await runs.advance('me', 'r1', 0, 'first')).toBe(true)
  // The count is 1 by now, so the condition on 0 matches no row, and the position stays `first` as
  // well.
  expect(await runs.advance('me', 'r1', 0, 'again')).toBe(false)
  expect(await runs.open('me', 'r1')).toMatchObject({ run: { completedStages: 1 }, position: 'first' })
})

it('finishes a run once, never before its start, and only with valid details', async () => {
  await create('r1')
  await runs.start('me', 'r1', clocks)
  await runs.advance('me', 'r1', 0, '')
  const later = new Date(now.getTime() + 3_600_000)
  // The device's clock reads 1970 at the end, while the counter has gone on for an hour.
  const finish = (totalStages: number, notes = '') =>
    runs.finish('me', 'r1', { totalStages, notes, clocks: { ...clocks, device: 0, counted: 3_600_000 } })
  await expect(finish(0)).rejects.toThrow('Invalid progress')
  await expect(finish(3, 'x'.repeat(1001))).rejects.toThrow('Notes are too long')

  expect(await finish(3, ' good ')).toMatchObject({ status: 'incomplete', syncStatus: 'pending' })
  // One of one stage would be `completed` if the result were calculated again. The end equals the
  // start, because `finish` never lets it lie earlier.
  expect(await finish(1)).toMatchObject({ status: 'incomplete', totalStages: 3, completedAtUtc: now })
  const report = await runs.settleReport('me', 'r1', {
    ...clocks,
    device: later.getTime(),
    counted: 3_600_000,
  })
  expect(report).toEqual({
    completedStages: 1,
    totalStages: 3,
    startedAtUtc: now.toISOString(),
    completedAtUtc: later.toISOString(),
    notes: 'good',
  })
  // Five seconds of correction change nothing while the settled times are kept. After
  // `forgetTimes`, the end moves from 11:00:00 to 10:59:55.
  const right = { ...clocks, device: later.getTime(), counted: 3_600_000, ahead: -5000 }
  expect(await runs.settleReport('me', 'r1', right)).toEqual(report)
  await runs.forgetTimes('me', 'r1')
  const settledAnew = { completedAtUtc: new Date(later.getTime() - 5000).toISOString() }
  expect(await runs.settleReport('me', 'r1', right)).toMatchObject(settledAnew)
  expect(await runs.open('me', 'r1')).toBeNull()
  expect(await runs.start('me', 'r1', clocks)).toBe(false)
})

it('gives a run another number if the service gives its number to another run', async () => {
  await train('r1')
  await train('r2')
  // The service gives 2 to `r1`. If `r2` holds that number, it moves to max(2 + 1, 2 + 1) = 3.
  await runs.acknowledge('me', 'r1', answerFor('r1', 2))
  expect(await ordinals()).toEqual([
    { id: 'r1', ordinal: 2 },
    { id: 'r2', ordinal: 3 },
  ])
  // The id is compared before anything is written, so `r2` stays queued.
  await expect(runs.acknowledge('me', 'r2', answerFor('r1', 3))).rejects.toThrow('mismatch')
  expect(await runs.get('me', 'r1')).toMatchObject({ syncStatus: 'synced', status: 'completed' })
  expect(await runs.listQueued('me')).toEqual(['r2'])
  // The highest stored ordinal is 3, so the next would be 4, but the floor of 7 wins.
  expect(await runs.nextOrdinal('me', legs, 7)).toBe(7)
})

it('keeps a refused result, and queues it again only when it is unblocked', async () => {
  await train('r1')
  await runs.mark('me', 'r1', 'blocked', 'forbidden')
  expect([await runs.listQueued('me'), await runs.hasUnsent('me')]).toEqual([[], true])
  await runs.unblock('me', 'other')
  expect(await runs.listQueued('me')).toEqual([])
  await runs.unblock('me', 'r1')
  expect(await runs.listQueued('me')).toEqual(['r1'])
})

it('keeps the 100 newest runs of an assignment, and all with unsent results', async () => {
  for (let count = 1; count <= 102; count += 1) {
    await train(`r${count}`)
    // `r1` is never acknowledged. That leaves 101 synced runs, `r2` to `r102`, and the last
    // cleanup deletes only the oldest of them, `r2`.
    if (count > 1) await runs.acknowledge('me', `r${count}`, answerFor(`r${count}`, count))
  }
  expect(await runs.get('me', 'r2')).toBeNull()
  expect(await runs.get('me', 'r3')).not.toBeNull()
  expect(await runs.listQueued('me')).toEqual(['r1'])
})
