import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { WorkoutSyncService } from '@/application/workout/runs/workout_sync_service'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { trainingPhone } from '@/composition/test/training_phone'
import { forAccount } from '@/core/context/account_context'
import { mapResult } from '@/core/errors/result'
import { PaymentPaidDomainEvent } from '@/domain/payments/payment_paid_domain_event'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { OneRepMaxRepository } from '@/domain/workout/records/one_rep_max'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { DatabaseError } from '@/platform/database/database_error'
import { AssignmentCubit } from '@/presentation/features/workout/assignments/assignment_cubit'
import { WorkoutRunCubit } from '@/presentation/features/workout/runs/workout_run_cubit'
import { athlete } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'
import type { Row } from '../../../local_services/services/fitness/program_tree'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'

let running: RunningLocalServices
let now: number
/** How far the phone's date is ahead of the right one, in milliseconds. */
let ahead: number

beforeEach(async () => {
  now = Date.now()
  ahead = 0
  running = await startLocalServices({ now: () => Date.now() - ahead })
  vi.stubGlobal('location', { origin: running.origin })
})

afterEach(async () => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  await running.close()
})

type Phone = Awaited<ReturnType<typeof trainingPhone>>

/**
 * Starts a workout of two movements in two rounds. `open` shows it again, as in another window or after a restart.
 * `beforeStart` runs while the athlete is looking at the session.
 */
async function train({
  prepare = () => {},
  beforeStart = async () => {},
}: {
  prepare?: (rows: readonly Row[]) => void
  beforeStart?: (phone: Phone) => Promise<unknown>
} = {}) {
  const phone = await trainingPhone(running, athlete)
  const { ask, services } = phone
  const { id, sessions } = running.services.training.grow({ rows: 2, rounds: 2 })
  prepare(sessions[0]?.sections[0]?.blocks[0]?.sets.flatMap(({ rows }) => rows) ?? [])
  const sessionId = String(sessions[0]?.id)
  await ask(WorkoutAssignmentRepository, (assignments) => assignments.get(id))
  const preview = await ask(WorkoutRunRepository, (runs) => runs.preview(id, sessionId))
  const runId = await ask(WorkoutRunRepository, (runs) => runs.create(preview))
  const runs = forAccount(athlete.id, services.get(WorkoutRunRepository))
  const open = async () => {
    const cubit = new WorkoutRunCubit({ runId, runs, time: { now: () => now } })
    await cubit.load()
    return cubit
  }
  const first = await open()
  await beforeStart(phone)
  await first.start()
  await first.beginGroup()
  return { first, open, services, ask, session: { assignmentId: id, sessionId } }
}

it('restores a workout as it was left, even in the middle of a rest', async () => {
  const { first, open } = await train()
  await first.confirm(0)
  expect(first.state).toMatchObject({ phase: 'ready', run: { completedStages: 1 } })
  await first.confirm(1)
  expect([first.state.phase, first.secondsLeft()]).toEqual(['resting', 60])
  first.close()

  now += 25_000
  const again = await open()
  expect([again.state.phase, again.state.run?.completedStages, again.secondsLeft()]).toEqual([
    'resting',
    2,
    35,
  ])
  await again.extendRest()
  await again.togglePause()
  now += 3_600_000
  expect([again.state.phase, again.secondsLeft()]).toEqual(['paused', 45])
  await again.togglePause()
  now += 45_000
  await again.catchUp()
  expect(again.state.phase).toBe('ready')
  again.close()
})

it('confirms only the stage that the athlete sees, and only once, even with several windows', async () => {
  const { first, open } = await train()
  const second = await open()
  await Promise.all([first.confirm(0), first.confirm(0), first.confirm(1)])
  expect(first.state.run?.completedStages).toBe(1)
  await second.confirm(0)
  expect(second.state.run?.completedStages).toBe(1)
  await expect.poll(() => second.state.phase).toBe('ready')
  await second.confirm(1)
  await expect.poll(() => first.state).toMatchObject({ run: { completedStages: 2 }, phase: 'resting' })

  await first.finish(' Tired ')
  expect(first.state.run).toMatchObject({ status: 'incomplete', notes: 'Tired' })
  await expect.poll(() => second.state.run).toMatchObject({ status: 'incomplete', syncStatus: 'synced' })
  first.close()
  second.close()
})

it('shows a confirmed stage as done, even if the workout is loaded again meanwhile', async () => {
  const { first } = await train()
  await Promise.all([first.confirm(0), first.load()])
  expect(first.state.run?.completedStages).toBe(1)
  await Promise.all([first.togglePause(), first.load()])
  expect(first.state.phase).toBe('paused')
  first.close()
})

it('sends the result again by itself if the service fails right after the end', async () => {
  const { first, services } = await train()
  services.get(WorkoutSyncService).start()
  running.services.faults.order({ method: 'PUT', path: '*/reports/*', answer: { status: 503 } })
  await first.confirm(0)
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  first.close()
})

it('can finish and send a workout even if the membership has ended since its start', async () => {
  const { first, ask, services, session } = await train()
  const { assignmentId, sessionId } = session
  running.services.training.endMemberships(athlete.id)
  const page = new AssignmentCubit({
    assignmentId,
    assignments: forAccount(athlete.id, services.get(WorkoutAssignmentRepository)),
    orders: forAccount(athlete.id, services.get(WorkoutOrderRepository)),
    runs: forAccount(athlete.id, services.get(WorkoutRunRepository)),
  })
  const path = `*/assignments/${assignmentId}`
  running.services.faults.order({ method: 'GET', path, answer: { status: 403 } })
  await page.load()
  expect(page.state).toMatchObject({ assignment: null, begun: [{ id: sessionId }] })
  const preview = await ask(WorkoutRunRepository, (runs) => runs.preview(assignmentId, sessionId))
  expect(preview).toMatchObject({ id: first.state.run?.id, warnings: [] })
  await first.confirm(0)
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  first.close()
})

it('sends a refused result again after a payment', async () => {
  const { first, services } = await train()
  running.services.faults.order({ method: 'PUT', path: '*/reports/*', answer: { status: 403 } })
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('blocked')
  services.get(DomainEventPublisher).publish(new PaymentPaidDomainEvent(athlete.id, 'p1'))
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  first.close()
})

it.each<[status: number, code?: string]>([[403], [409], [409, 'CONCURRENT_UPDATE']])(
  'sends the same result again after lost answers and a refusal with %i %s',
  async (status, code) => {
    const { first, services } = await train()
    const result = { method: 'PUT', path: '*/reports/*' }
    running.services.faults.order({ ...result, times: 2, answer: 'lost' })
    running.services.faults.order({ ...result, answer: { status, body: { code } } })
    await first.finish('')
    await expect.poll(() => first.state.run?.syncStatus).toBe('blocked')
    ahead = 3_600_000
    vi.setSystemTime(Date.now() + ahead)
    await forAccount(athlete.id, services.get(WorkoutRunRepository)).sendAll()
    await expect.poll(() => first.state.run).toMatchObject({ syncStatus: 'synced', syncFailure: null })
    first.close()
  },
)

it('sends the result again by itself if the sign-in could not be renewed for a moment', async () => {
  const { first } = await train()
  running.services.expireTokens(athlete.id)
  running.services.faults.order({ method: 'POST', path: '*/User/RefreshToken', answer: { status: 429 } })
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  first.close()
})

it("lists the newest maximum first, even if the phone's date was wrong when it was recorded", async () => {
  const { ask } = await trainingPhone(running, athlete)
  const { sessions } = running.services.training.grow({})
  const movementId = String(sessions[0]?.sections[0]?.blocks[0]?.sets[0]?.rows[0]?.movementId)
  const scope = { categoryId: bodybuilding.id, athleteId: null }
  for (const [valueKg, wrongDays] of [
    [100, 0],
    [110, 2],
    [120, -2],
  ] as const) {
    ahead = wrongDays * 86_400_000
    vi.setSystemTime(now + valueKg * 1000 + ahead)
    // The answer tells the phone the right time.
    await ask(OneRepMaxRepository, (maxima) => maxima.listHistory(scope, movementId, null))
    const record = { movementId, valueKg, measuredAtUtc: new Date(), isCoachReported: false }
    await ask(OneRepMaxRepository, (maxima) => maxima.create(scope, record))
  }
  const { items } = await ask(OneRepMaxRepository, (maxima) => maxima.listHistory(scope, movementId, null))
  expect(items.slice(0, 3).map(({ valueKg }) => valueKg)).toEqual([120, 110, 100])
})

it.each([
  ['is ahead', 2, 2],
  ['is behind', -2, -2],
  ['is corrected meanwhile, after it was ahead', 2, 0],
  ['is corrected meanwhile, after it was behind', -2, 0],
  ['is set wrong meanwhile', 0, -2],
])("keeps the time and the duration of a workout right if the phone's date %s", async (_, atStart, atEnd) => {
  const [hour, day, truth] = [3_600_000, 86_400_000, Date.now()]
  const setDate = (time: number, wrongDays: number) => {
    ahead = wrongDays * day
    vi.setSystemTime(time + ahead)
  }
  setDate(truth, atStart)
  const { first } = await train()
  setDate(truth + hour, atEnd)
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  const { startedAtUtc, completedAtUtc } = first.state.run ?? {}
  expect(Math.abs(Number(startedAtUtc) - truth)).toBeLessThan(60_000)
  expect(Math.abs(Number(completedAtUtc) - truth - hour)).toBeLessThan(60_000)
  first.close()
})

it('computes loads from the maxima known at the start, and adds missing ones later', async () => {
  let movements: string[] = []
  const record = (phone: Pick<Phone, 'ask'>, place: number, valueKg: number) =>
    phone.ask(OneRepMaxRepository, (maxima) =>
      maxima.create(
        { categoryId: bodybuilding.id, athleteId: null },
        { movementId: String(movements[place]), valueKg, measuredAtUtc: new Date(), isCoachReported: false },
      ),
    )
  const { first, ask } = await train({
    prepare: (rows) => {
      movements = rows.map(({ movementId }) => movementId)
      for (const row of rows) Object.assign(row, { loadType: 'percentage1rm', loadValue: 50 })
    },
    beforeStart: (phone) => record(phone, 0, 100),
  })
  const loads = () => first.state.plan?.stages.slice(0, 2).map(({ load }) => load.weightKg)
  expect(loads()).toEqual([50, null])
  await record({ ask }, 0, 120)
  await record({ ask }, 1, 80)
  await first.load()
  expect(loads()).toEqual([50, 40])
  first.close()
})

it('pauses a workout in all windows when it is paused in one', async () => {
  const { first, open } = await train()
  const second = await open()
  await first.togglePause()
  await expect.poll(() => second.state.phase).toBe('paused')
  await second.togglePause()
  await expect.poll(() => first.state.phase).toBe('ready')

  await first.confirm(0)
  await first.confirm(1)
  await expect.poll(() => second.state.phase).toBe('resting')
  const pausing = first.togglePause()
  now += 60_000
  // The rest is over before the second window hears of the pause.
  await Promise.all([pausing, second.catchUp()])
  await expect.poll(() => second.state.phase).toBe('paused')
  expect(first.state.phase).toBe('paused')
  first.close()
  second.close()
})

it('shows a finished workout in the history at once, and the rest when the service answers', async () => {
  const { first, ask, session } = await train()
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  const list = (cursor: string | null) =>
    ask(WorkoutRunRepository, (runs) => runs.list(session.assignmentId, cursor))
  running.services.faults.order({ method: 'GET', path: '*/sessions/page', times: 2, answer: { status: 503 } })
  const { items, next } = await list(null)
  expect(items).toMatchObject([{ id: first.state.run?.id }])
  await expect(list(next)).rejects.toThrow('ServerFailure')
  expect(await ask(WorkoutRunRepository, (runs) => runs.listRecent(session.assignmentId))).toHaveLength(1)
  expect(await list(next)).toMatchObject({ items: [{ id: first.state.run?.id }], next: null })
  first.close()
})

it('warns offline of the wrong day only on the day on which the service has given this warning', async () => {
  const { ask } = await trainingPhone(running, athlete)
  const { id, sessions } = running.services.training.grow({ sessionsPerWeek: 2 })
  await ask(WorkoutAssignmentRepository, (assignments) => assignments.get(id))
  const warnings = () =>
    ask(WorkoutRunRepository, async (runs) =>
      mapResult(await runs.preview(id, String(sessions[1]?.id)), (preview) => preview.warnings),
    )
  expect(await warnings()).toContain('different_day')
  running.services.faults.order({ method: 'GET', path: '*/start-preview', times: 9, answer: 'refused' })
  expect(await warnings()).toEqual(expect.arrayContaining(['different_day', 'supervision_unverified']))
  vi.setSystemTime(Date.now() + 2 * 86_400_000)
  expect(await warnings()).toEqual(['supervision_unverified'])
})

it('prepares a paid program for offline use, even if the service hears of the payment late', async () => {
  const { ask, services } = await trainingPhone(running, athlete)
  const opened = running.services.training.grow({})
  const unseen = running.services.training.grow({})
  opened.orderId = unseen.orderId = crypto.randomUUID()
  await ask(WorkoutAssignmentRepository, (assignments) => assignments.get(opened.id))
  services.get(DomainEventPublisher).publish(new PaymentPaidDomainEvent(athlete.id, 'p1'))
  const { received, faults } = running.services
  await expect.poll(() => received.find('GET', '*/Workouts/assignments')).toMatchObject([{ status: 200 }])
  opened.orderId = unseen.orderId = null
  services.get(StartupTasks).runCleanup()
  // Waits for the history, because it is fetched last.
  for (const { id } of [opened, unseen])
    await expect
      .poll(() => received.find('GET', `*/assignments/${id}/sessions/page`))
      .toMatchObject([{ status: 200 }])
  expect(received.find('GET', `*/assignments/${opened.id}`)).toHaveLength(2)
  expect(received.find('GET', `*/assignments/${unseen.id}`)).toHaveLength(1)
  faults.order({ method: 'GET', path: '*', times: 99, answer: 'refused' })
  const ofAthlete = { categoryId: bodybuilding.id, athleteId: athlete.id, excludeSelfAssigned: false }
  const filter = { ...ofAthlete, status: null, includeArchived: false, includeHistory: false }
  // Answers are stored a moment after they have arrived.
  const ready = async () => {
    const { items } = await ask(WorkoutAssignmentRepository, (assignments) => assignments.list(filter, null))
    return items.flatMap(({ id, offlineReady }) => (offlineReady ? id : []))
  }
  await expect.poll(ready).toEqual(expect.arrayContaining([opened.id, unseen.id]))
  const history = () => ask(WorkoutRunRepository, (runs) => runs.listRecent(unseen.id)).catch(() => null)
  await expect.poll(history).toEqual([])
  const sessionId = String(unseen.sessions[0]?.id)
  const preview = await ask(WorkoutRunRepository, (runs) => runs.preview(unseen.id, sessionId))
  await ask(WorkoutRunRepository, (runs) => runs.create(preview))
})

it('prepares a paid program for offline use even if more than 20 others are newer', async () => {
  const { services } = await trainingPhone(running, athlete)
  const { received, training } = running.services
  const oldest = training.grow({})
  oldest.createdAt = 0
  for (let others = 0; others < 20; others++) training.grow({ rows: 1 }).orderId = crypto.randomUUID()
  services.get(DomainEventPublisher).publish(new PaymentPaidDomainEvent(athlete.id, 'p1'))
  await expect.poll(() => received.find('GET', `*/assignments/${oldest.id}`)).toMatchObject([{ status: 200 }])
})

it('says that the phone is full if a program could not be stored on it', async () => {
  const { ask, services } = await trainingPhone(running, athlete)
  const { id, sessions } = running.services.training.grow({})
  const full = new DatabaseError('no_space', 'full')
  const storing = vi.spyOn(services.get(AppDatabase), 'upsert').mockRejectedValue(full)
  const open = () => ask(WorkoutAssignmentRepository, (assignments) => assignments.get(id))
  const begin = () => ask(WorkoutRunRepository, (runs) => runs.preview(id, String(sessions[0]?.id)))
  await open()
  await expect(begin()).rejects.toThrow('errors.storage_full')
  storing.mockRestore()
  await open()
  await expect(begin()).resolves.toMatchObject({ executionOrdinal: 1 })
})
