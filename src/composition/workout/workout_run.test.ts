import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { WorkoutSyncService } from '@/application/workout/runs/workout_sync_service'
import { trainingPhone } from '@/composition/test/training_phone'
import { forAccount } from '@/core/context/account_context'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { WorkoutRunCubit } from '@/presentation/features/workout/runs/workout_run_cubit'
import { athlete } from '../../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'

let running: RunningLocalServices
let now: number

beforeEach(async () => {
  now = Date.now()
  running = await startLocalServices({ print: () => {} })
  vi.stubGlobal('location', { origin: running.origin })
})

afterEach(async () => {
  vi.unstubAllGlobals()
  await running.close()
})

/** A started run of two movements in two rounds; `open` shows it as another window or a new start does. */
async function train() {
  const { ask, services } = await trainingPhone(running, athlete)
  const { id, sessions } = running.services.training.grow({ rows: 2, rounds: 2 })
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
  await first.start()
  await first.beginGroup()
  return { first, open, services }
}

it('is found again as it was left, in the middle of a rest too', async () => {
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

it('confirms what the athlete sees, once, whatever other windows do', async () => {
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

it('shows a confirmed stage as done, also when it is read anew meanwhile', async () => {
  const { first } = await train()
  await Promise.all([first.confirm(0), first.load()])
  expect(first.state.run?.completedStages).toBe(1)
  await Promise.all([first.togglePause(), first.load()])
  expect(first.state.phase).toBe('paused')
  first.close()
})

it('sends the result again by itself when the service fails right after the end', async () => {
  const { first, services } = await train()
  services.get(WorkoutSyncService).start()
  running.services.faults.order({ method: 'PUT', path: '*/reports/*', answer: { status: 503 } })
  await first.confirm(0)
  await first.finish('')
  await expect.poll(() => first.state.run?.syncStatus).toBe('synced')
  first.close()
})
