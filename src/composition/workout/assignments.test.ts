import { expect, it, vi } from 'vitest'
import { runningServices } from '@/composition/test/running_services'
import { trainingPhone } from '@/composition/test/training_phone'
import { forAccount } from '@/core/context/account_context'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { AssignmentCubit } from '@/presentation/features/workout/assignments/assignment_cubit'
import {
  AssignmentsCubit,
  assignmentShelves,
} from '@/presentation/features/workout/assignments/assignments_cubit'
import { CoachedAssignmentCubit } from '@/presentation/features/workout/coaching/coached_assignment_cubit'
import { CoachedAssignmentsCubit } from '@/presentation/features/workout/coaching/coached_assignments_cubit'
import { athlete, coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'

const running = runningServices()

it('cancels an assignment even if the answer is lost and a second cancellation would be refused', async () => {
  const { services } = await trainingPhone(running, coach)
  const { id: assignmentId } = running.services.training.grow({ rows: 1 })
  const assignments = forAccount(coach.id, services.get(WorkoutAssignmentRepository))
  const cubit = new CoachedAssignmentCubit({ assignmentId, assignments })
  await cubit.load()
  expect(cubit.state.assignment?.status).toBe('active')
  const refusal = { status: 409, body: { code: 'errors.conflict' } }
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: 'lost' })
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: refusal })
  const told = vi.fn()
  cubit.effects.subscribe(told)
  await cubit.cancel('moved away')
  expect(told).not.toHaveBeenCalled()
  expect(cubit.state).toMatchObject({ isCancelling: false, assignment: { status: 'cancelled' } })
})

it('does not report an assignment as cancelled if the service answers something else', async () => {
  const { ask } = await trainingPhone(running, coach)
  const { id } = running.services.training.grow({ rows: 1 })
  const strange = { status: 200, body: { data: { status: 'Ended' } } }
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: strange })
  await expect(
    ask(WorkoutAssignmentRepository, (assignments) => assignments.cancel(id, 'moved away')),
  ).rejects.toThrow()
})

it('moves an assignment to the archive and back at once, even after its end', async () => {
  const [{ services }, { ask: askAsCoach }] = [
    await trainingPhone(running, athlete),
    await trainingPhone(running, coach),
  ]
  const grown = running.services.training.grow({ rows: 1 })
  const { id } = grown
  await askAsCoach(WorkoutAssignmentRepository, (assignments) => assignments.cancel(id, 'moved away'))
  const assignments = forAccount(athlete.id, services.get(WorkoutAssignmentRepository))
  const list = new AssignmentsCubit({
    ...{ accountId: athlete.id, categoryId: bodybuilding.id },
    ...{ assignments, isActiveMember: () => true },
  })
  const find = () => list.state.items.find((one) => one.id === id)
  await list.ask('history')
  for (const [from, to] of [
    ['history', 'archived'],
    ['archived', 'history'],
  ] as const) {
    const assignment = find()
    if (!assignment) throw new Error(`It is not on the shelf "${from}"`)
    await list.toggleArchived(assignment)
    expect(find()).toBeUndefined()
    await list.ask(to)
  }
  expect(find()).toMatchObject({ status: 'cancelled', isArchived: false })

  // On a slow connection, the stored list is shown until the answer arrives. Another device has archived the program.
  grown.archivedAt[athlete.id] = grown.createdAt
  running.services.faults.order({ method: 'GET', path: '*/Workouts/assignments', delay: 1500 })
  await list.load()
  expect(find()).toBeDefined()
  await expect.poll(find, { timeout: 3000 }).toBeUndefined()
})

it('shows an assignment in the archive, even if that was opened while the assignment was being archived', async () => {
  const { services } = await trainingPhone(running, athlete)
  const { id } = running.services.training.grow({ rows: 1 })
  const assignments = forAccount(athlete.id, services.get(WorkoutAssignmentRepository))
  const list = new AssignmentsCubit({
    ...{ accountId: athlete.id, categoryId: bodybuilding.id },
    ...{ assignments, isActiveMember: () => true },
  })
  const find = () => list.state.items.find((one) => one.id === id)
  await list.load()
  const assignment = find()
  if (!assignment) throw new Error('It is not on the first shelf')
  running.services.faults.order({ method: 'POST', path: '*/archive', delay: 500 })
  const archiving = list.toggleArchived(assignment)
  await list.ask('archived')
  expect(find()).toBeUndefined()
  await archiving
  await expect.poll(find).toBeDefined()
})

it('an athlete sees in which list a program now is, even if the network is lost at once', async () => {
  const { services, device } = await trainingPhone(running, athlete)
  const { id } = running.services.training.grow({ rows: 1 })
  const assignments = forAccount(athlete.id, services.get(WorkoutAssignmentRepository))
  const list = new AssignmentsCubit({
    ...{ accountId: athlete.id, categoryId: bodybuilding.id },
    ...{ assignments, isActiveMember: () => true },
  })
  const find = () => list.state.items.find((one) => one.id === id)
  const findShelves = async () => {
    const found: string[] = []
    for (const shelf of assignmentShelves) {
      await list.ask(shelf)
      if (find()) found.push(shelf)
    }
    return found
  }
  expect(await findShelves()).toEqual(['active'])
  for (const [from, to] of [
    ['active', 'archived'],
    ['archived', 'active'],
  ] as const) {
    await list.ask(from)
    const assignment = find()
    if (!assignment) throw new Error(`It is not on the shelf "${from}"`)
    await list.toggleArchived(assignment)
    device.connectivity.setOnline(false)
    expect(await findShelves()).toEqual([to])
    device.connectivity.setOnline(true)
  }
})

it('a coach sees that a program is cancelled, even if the network is lost at once', async () => {
  const { services, device } = await trainingPhone(running, coach)
  const { id: assignmentId } = running.services.training.grow({ rows: 1 })
  const assignments = forAccount(coach.id, services.get(WorkoutAssignmentRepository))
  const opened = new CoachedAssignmentCubit({ assignmentId, assignments })
  const list = new CoachedAssignmentsCubit({ accountId: coach.id, categoryId: bodybuilding.id, assignments })
  const findStatuses = async () => {
    const found: unknown[] = []
    for (const group of ['current', 'past'] as const) {
      await list.ask({ group, status: null, athleteId: null })
      found.push(list.state.items.find(({ id }) => id === assignmentId)?.status)
    }
    await opened.load()
    return [...found, opened.state.assignment?.status]
  }
  expect(await findStatuses()).toEqual(['active', undefined, 'active'])
  await opened.cancel('moved away')
  device.connectivity.setOnline(false)
  expect(await findStatuses()).toEqual([undefined, 'cancelled', 'cancelled'])
})

it('does not list an assignment that a coach has received among those that the coach has given', async () => {
  const { services } = await trainingPhone(running, coach)
  const [assigned, own] = [running.services.training.grow({}), running.services.training.grow({})]
  Object.assign(own, { coachId: athlete.id, athleteId: coach.id })
  const assignments = forAccount(coach.id, services.get(WorkoutAssignmentRepository))
  const list = new CoachedAssignmentsCubit({ accountId: coach.id, categoryId: bodybuilding.id, assignments })
  await list.load()
  const ids = list.state.items.map(({ id }) => id)
  expect([ids.includes(assigned.id), ids.includes(own.id)]).toEqual([true, false])
})

it('shows a stored assignment quickly on a slow connection, before its history is known', async () => {
  const { services } = await trainingPhone(running, athlete)
  const grown = running.services.training.grow({ rows: 1 })
  const { id: assignmentId } = grown
  const assignments = forAccount(athlete.id, services.get(WorkoutAssignmentRepository))
  const runs = forAccount(athlete.id, services.get(WorkoutRunRepository))
  await assignments.get(assignmentId)
  running.services.faults.order({ method: 'GET', path: '*/assignments/*', times: 9, delay: 3000 })
  const orders = services.get(WorkoutOrderRepository)
  const cubit = new AssignmentCubit({ assignmentId, assignments, orders, runs })
  const loading = cubit.load()
  await expect.poll(() => cubit.state.isLoading, { timeout: 2500 }).toBe(false)
  expect(cubit.state).toMatchObject({ assignment: { id: assignmentId }, runs: [], failure: null })
  await loading
  expect(cubit.state).toMatchObject({ assignment: { id: assignmentId }, runs: [], failure: null })

  // The assignment itself does not wait for its history, either.
  running.services.faults.clear()
  running.services.faults.order({ method: 'GET', path: '*/sessions/page', times: 9, delay: 4000 })
  running.services.faults.order({ method: 'GET', path: `*/assignments/${assignmentId}`, delay: 1300 })
  grown.name = 'Renamed'
  void cubit.load()
  await expect.poll(() => cubit.state.assignment?.name, { timeout: 3000 }).toBe('Renamed')
  cubit.close()
})
