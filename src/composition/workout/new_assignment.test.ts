import { expect, it } from 'vitest'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { trainingPhone } from '@/composition/test/training_phone'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { Notice } from '@/presentation/shared/notices/notice'
import { athlete, coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'
import { createNewAssignment } from './new_assignment'

const running = runningServices()

const categoryId = bodybuilding.id
const path = '*/Workouts/assignments'

/**
 * Opens the form for a weekly program on the coach's phone. Given the same device again, it restarts the application.
 */
async function openForm(device = memoryDevice()) {
  const { ask, services } = await trainingPhone(running, coach, device)
  const filter = { categoryId, query: '', isArchived: false, isAssignable: true }
  const { items } = await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))
  const programId = String(items.find(({ scheduleType }) => scheduleType === 'Weekly')?.id)
  const form = createNewAssignment(services.get, {
    ...{ accountId: coach.id, workspace: { categoryId } },
    ...{ programId, athleteId: athlete.id },
  })
  const notices: string[] = []
  form.effects.subscribe(({ messageKey }: Notice) => notices.push(messageKey))
  await form.load()
  const send = async () => {
    const assignment = form.compose()
    return assignment && form.send(assignment)
  }
  const count = async () => {
    const all = { categoryId, athleteId: athlete.id, status: null, excludeSelfAssigned: true }
    const page = await ask(WorkoutAssignmentRepository, (assignments) =>
      assignments.list({ ...all, includeArchived: true, includeHistory: true }, null),
    )
    return page.items.length
  }
  /** The amounts that athletes are asked to pay, the latest first. */
  const prices = async () => {
    const orders = await ask(WorkoutOrderRepository, (all) => all.list({ role: 'mentor', categoryId }, null))
    return orders.items.map(({ amount }) => amount)
  }
  const see = (id: string | null) =>
    ask(WorkoutAssignmentRepository, (assignments) => assignments.get(String(id)))
  return { device, form, notices, send, count, prices, see }
}

it('creates no second assignment after a lost answer, even from a form that is opened again', async () => {
  const { device, form, notices, send, count } = await openForm()
  const before = await count()
  form.writeAmount('۶۰٬۰۰۰')
  running.services.faults.order({ method: 'POST', path, times: 2, answer: 'lost' })
  expect([await send(), notices]).toEqual([null, ['errors.network.unanswered']])

  const later = await openForm(device)
  later.form.writeAmount('0')
  // Instead of creating a second assignment, the form tells the coach about the first one.
  expect([await later.send(), later.notices]).toEqual([null, ['errors.assigned_before']])
  expect(later.form.state.mayBeThere).toBe(true)
  expect(await later.count()).toBe(before + 1)
  // From now on, sending the form creates another assignment.
  expect(await later.send()).toEqual(expect.any(String))
  expect(await later.count()).toBe(before + 2)
})

it.each([
  { way: 'the token cannot be refreshed', status: 401, refresh: 403 },
  { way: 'the sign-in has ended', status: 401, refresh: 401 },
  { way: 'the right is missing', status: 403, refresh: 200 },
  { way: 'the first is still running', status: 409, refresh: 200 },
])('creates only one order if the second attempt fails because $way', async ({ status, refresh }) => {
  const { device, form, prices, send } = await openForm()
  const before = await prices()
  form.writeAmount('100000')
  const { faults } = running.services
  faults.order({ method: 'POST', path, answer: 'lost' })
  faults.order({ method: 'POST', path, answer: { status }, times: 2 })
  faults.order({ method: 'POST', path: '*/RefreshToken', answer: { status: refresh }, times: 9 })
  expect([await send(), await send()]).toEqual([null, null])
  faults.clear()
  const later = await openForm(device)
  later.form.writeAmount('100000')
  expect(await later.send()).toEqual(expect.any(String))
  expect(await later.prices()).toEqual([100_000, ...before])
})

it.each(['offline', 'never arrived'])(
  'gives a second assignment its own price, after an attempt that failed (%s)',
  async (way) => {
    const { device, form, send, prices, see } = await openForm()
    const before = await prices()
    form.writeAmount('100000')
    await see(await send())
    form.writeAmount('60000')
    if (way === 'offline') device.connectivity.setOnline(false)
    else running.services.faults.order({ method: 'POST', path, times: 2, answer: 'refused' })
    expect(await send()).toBeNull()
    device.connectivity.setOnline(true)
    expect(await send()).toEqual(expect.any(String))
    expect(await prices()).toEqual([60_000, 100_000, ...before])
  },
)

it('returns the same assignment again until it was seen, and creates another one from then on', async () => {
  const { device, form, send } = await openForm()
  form.writeAmount('60000')
  const id = await send()
  const later = await openForm(device)
  later.form.writeAmount('60000')
  expect(await later.send()).toBe(id)
  running.services.faults.order({ method: 'POST', path, times: 2, answer: 'lost' })
  expect(await later.send()).toBeNull()
  const seen = await openForm(device)
  await seen.see(id)
  seen.form.writeAmount('70000')
  expect([await seen.send(), seen.notices]).toEqual([expect.any(String), []])
})

it('can correct an assignment that the service has refused', async () => {
  const { form, notices, send, count } = await openForm()
  const before = await count()
  form.writeAmount('1')
  expect([await send(), notices.length]).toEqual([null, 1])
  form.writeAmount('0')
  expect(await send()).toEqual(expect.any(String))
  expect(await count()).toBe(before + 1)
})
