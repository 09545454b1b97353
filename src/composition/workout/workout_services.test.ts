import { first, firstValueFrom } from 'rxjs'
import { expect, it } from 'vitest'
import { runningServices } from '@/composition/test/running_services'
import { trainingPhone } from '@/composition/test/training_phone'
import { AccountContext } from '@/core/context/account_context'
import { PaymentRepository } from '@/domain/payments/payment_repository'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { DashboardListsRepository } from '@/domain/workout/dashboards/dashboard_lists_repository'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { MeasuredValues } from '@/domain/workout/records/body_measurement'
import { BodyMeasurementRepository } from '@/domain/workout/records/body_measurement_repository'
import { OneRepMaxRepository } from '@/domain/workout/records/one_rep_max'
import { planExecution } from '@/domain/workout/runs/execution_plan'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { DashboardRemoteDataSource } from '@/infrastructure/workout/dashboards/dashboard_remote_data_source'
import { athlete, coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'

const running = runningServices()

const categoryId = bodybuilding.id

it('does not mistake another measurement of the same day for one whose answer was lost', async () => {
  const { ask } = await trainingPhone(running, athlete)
  const measure = (values: MeasuredValues) =>
    ask(BodyMeasurementRepository, (measurements) =>
      measurements.create({ categoryId, athleteId: null }, new Date(2026, 0, 5), values),
    )
  running.services.faults.order({ method: 'POST', path: '*/body-measurements', answer: 'lost' })
  await expect(measure({ weightKg: 80, heightCm: 180 })).resolves.toBeTypeOf('string')
  running.services.faults.order({ method: 'POST', path: '*/body-measurements', answer: 'lost' })
  await expect(measure({ waistCm: 90 })).rejects.toThrow()
})

it('lets a coach change a program, and assign it to an athlete', async () => {
  const { ask } = await trainingPhone(running, coach)
  const filter = { categoryId, query: '', isArchived: false, isAssignable: true }
  const { items } = await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))
  // Any program will do: a flexible one gets an end date below.
  const found = await ask(WorkoutProgramRepository, (programs) => programs.get(String(items[0]?.id)))
  expect(found.sessions.length).toBeGreaterThan(0)

  const copy = await ask(WorkoutProgramRepository, (programs) => programs.clone(found))
  const saved = await ask(WorkoutProgramRepository, (programs) =>
    programs.update(copy, { ...found, name: 'New' }),
  )
  expect(saved).toMatchObject({ name: 'New', status: 'active' })
  const late = ask(WorkoutProgramRepository, (programs) => programs.rename(copy, 'Late'))
  await expect(late).rejects.toThrow('workout.program.stale_version')

  const startDate = new Date()
  const given = await ask(WorkoutAssignmentRepository, (assignments) =>
    assignments.create({
      ...{ programId: saved.id, athleteId: athlete.id, categoryId, name: 'New', startDate },
      ...{ endDate: saved.scheduleType === 'Flexible' ? startDate : null },
      amount: 0,
    }),
  )
  const opened = await ask(WorkoutAssignmentRepository, (assignments) => assignments.get(given))
  expect(opened).toMatchObject({ name: 'New', coachId: coach.id, athleteId: athlete.id })
  await ask(WorkoutAssignmentRepository, (assignments) => assignments.cancel(given, 'Injured'))
})

it('copies a program only once after a lost answer, and does not mistake an older copy for the new one', async () => {
  const { ask } = await trainingPhone(running, coach)
  const filter = { categoryId, query: '', isArchived: false, isAssignable: true }
  const { items } = await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))
  const [program] = items
  if (!program) throw new Error('There is no program')
  const copy = () => ask(WorkoutProgramRepository, (programs) => programs.clone(program))
  const path = '*/clone'
  const older = await copy()
  running.services.faults.order({ method: 'POST', path, answer: 'refused' })
  await expect(copy()).rejects.toThrow('errors.network')
  const { id } = await copy()
  expect(id).not.toBe(older.id)
  running.services.faults.order({ method: 'POST', path, answer: 'lost' })
  expect([older.id, id]).not.toContain((await copy()).id)
  const { items: copies } = await ask(WorkoutProgramRepository, (programs) =>
    programs.list({ ...filter, query: '(۲)', isAssignable: false }, null),
  )
  expect(copies).toHaveLength(3)

  // If the earlier copies cannot be listed, copying still works, but the outcome of a lost request stays unknown.
  const { faults } = running.services
  faults.order({ method: 'GET', path: '*/programs/assignable', answer: { status: 500 } })
  await expect(copy()).resolves.toMatchObject({ status: 'inactive' })
  faults.order({ method: 'GET', path: '*/programs/assignable', answer: 'silent' })
  faults.order({ method: 'POST', path, answer: 'refused' })
  await expect(copy()).rejects.toThrow('errors.network.unanswered')
})

it('makes no second copy of a program if the list of earlier copies was too slow', async () => {
  const { ask } = await trainingPhone(running, coach)
  const filter = { categoryId, query: '', isArchived: false, isAssignable: true }
  const { items } = await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))
  const copy = (program = items[0]) => {
    if (!program) throw new Error('There is no program')
    return ask(WorkoutProgramRepository, (programs) => programs.clone(program))
  }
  // The program to copy is a draft, because a draft looks like its own copy.
  const draft = await copy()
  const { faults, received } = running.services
  faults.order({ method: 'GET', path: '*/programs/assignable', times: 3, delay: 1200 })
  faults.order({ method: 'POST', path: '*/clone', answer: 'lost' })
  await expect(copy(draft)).rejects.toThrow('errors.network.unanswered')
  expect((await copy(draft)).id).not.toBe(draft.id)
  expect(received.find('POST', `*/${draft.id}/clone`)).toHaveLength(1)
})

it('stores movements in their category, and deletes them', async () => {
  const { ask } = await trainingPhone(running, coach)
  const drawer = await ask(WorkoutMovementRepository, (movements) =>
    movements.createCategory(categoryId, ' Grip '),
  )
  const movement = await ask(WorkoutMovementRepository, (movements) =>
    movements.create(categoryId, { name: 'Farmer walk', movementCategoryId: drawer.id }),
  )
  const { items } = await ask(WorkoutMovementRepository, (movements) =>
    movements.list(categoryId, drawer.id, 1),
  )
  expect([drawer.name, items]).toEqual(['Grip', [movement]])

  // Deleting it once more succeeds, too, because another device may have deleted it first.
  for (const _ of ['there', 'here']) {
    const { movementId } = movement
    const uses = ask(WorkoutMovementRepository, (movements) =>
      movements.countReferences(categoryId, movementId),
    )
    await expect(uses).resolves.toBe(0)
    await ask(WorkoutMovementRepository, (movements) => movements.delete(categoryId, movementId))
  }
})

it('adds nothing twice after a lost answer, even if the check whether it was added fails, too', async () => {
  const { ask } = await trainingPhone(running, coach)
  const own = { categoryId, athleteId: null }
  const [drawer] = await ask(WorkoutMovementRepository, (movements) => movements.listCategories(categoryId))
  const movementCategoryId = String(drawer?.id)
  const page = () =>
    ask(WorkoutMovementRepository, (movements) => movements.list(categoryId, movementCategoryId, 1))
  const movementId = String((await page()).items[0]?.movementId)
  const record = { movementId, valueKg: 133.5, isCoachReported: false }
  const measured = () => ask(OneRepMaxRepository, (records) => records.listHistory(own, movementId, null))
  const additions = [
    {
      path: '*/Workouts/one-rep-maxes',
      looks: '*/history',
      add: () => ask(OneRepMaxRepository, (all) => all.create(own, { ...record, measuredAtUtc: new Date() })),
      count: async () => (await measured()).items.filter(({ valueKg }) => valueKg === 133.5).length,
    },
    {
      path: '*/Workouts/movements',
      looks: '*/Workouts/movements',
      add: () =>
        ask(WorkoutMovementRepository, (all) =>
          all.create(categoryId, { name: 'Farmer walk', movementCategoryId }),
        ),
      count: async () => (await page()).items.filter(({ name }) => name === 'Farmer walk').length,
    },
  ]
  for (const { path, looks, add, count } of additions) {
    running.services.faults.order({ method: 'POST', path, answer: 'lost' })
    running.services.faults.order({ method: 'GET', path: looks, answer: 'refused' })
    await expect(add()).rejects.toThrow('errors.network.unanswered')
    await add()
    expect(await count()).toBe(1)
  }
})

it('lets an athlete train, and sends the result', async () => {
  const { ask, services } = await trainingPhone(running, athlete)
  const filter = { categoryId, athleteId: athlete.id, status: null, includeArchived: false }
  const { items } = await ask(WorkoutAssignmentRepository, (assignments) =>
    assignments.list({ ...filter, includeHistory: false, excludeSelfAssigned: false }, null),
  )
  const assignmentId = String(items.find(({ status }) => status === 'active')?.id)
  await ask(WorkoutAssignmentRepository, (assignments) => assignments.get(assignmentId))
  const { nextSessionId } = await ask(WorkoutAssignmentRepository, (assignments) =>
    assignments.getProgress(assignmentId),
  )

  const session = await ask(WorkoutRunRepository, (runs) => runs.preview(assignmentId, String(nextSessionId)))
  const id = await ask(WorkoutRunRepository, (runs) => runs.create(session))
  await ask(WorkoutRunRepository, (runs) => runs.start(id))
  const open = await ask(WorkoutRunRepository, (runs) => runs.open(id))
  if (!open) throw new Error('The run cannot be done')
  const { stages } = planExecution(open.session, open.basis)
  const follow = () => services.get(WorkoutRunRepository).watch(id)
  const isSent = firstValueFrom(
    AccountContext.run(athlete.id, follow).pipe(first((onDevice) => onDevice?.run.syncStatus === 'synced')),
  )
  await ask(WorkoutRunRepository, (runs) => runs.advance(id, 0, ''))
  await ask(WorkoutRunRepository, (runs) => runs.finish(id, { totalStages: stages.length, notes: '' }))
  expect(await isSent).toMatchObject({
    run: { status: 'incomplete', completedStages: 1, totalStages: stages.length },
  })
  const { items: done } = await ask(WorkoutRunRepository, (runs) => runs.list(assignmentId, null))
  expect(done.map((run) => run.id).indexOf(id)).toBe(0)
})

it('shows the same session and the same order to coach and athlete', async () => {
  const of = { categoryId, day: new Date() }
  const onCoachsPhone = await trainingPhone(running, coach)
  const onAthletesPhone = await trainingPhone(running, athlete)
  const ofCoach = await onCoachsPhone.ask(DashboardListsRepository, (lists) =>
    lists.listActivity({ ...of, kind: 'today' }, null),
  )
  const ofAthlete = await onAthletesPhone.ask(DashboardListsRepository, (lists) =>
    lists.listDailySessions(of, null),
  )
  expect(ofCoach.items.map(({ sessionId }) => sessionId)).toEqual(
    ofAthlete.items.map(({ sessionId }) => sessionId),
  )
  const statistics = await AccountContext.run(athlete.id, () =>
    onAthletesPhone.services.get(DashboardRemoteDataSource).getStatistics('member', of),
  )
  expect(statistics).toMatchObject({ todaySessionCount: ofAthlete.items.length, pendingOrderCount: 1 })

  const sold = await onCoachsPhone.ask(WorkoutOrderRepository, (orders) =>
    orders.list({ role: 'mentor', categoryId }, null),
  )
  const bought = await onAthletesPhone.ask(WorkoutOrderRepository, (orders) =>
    orders.list({ role: 'member' }, null),
  )
  const [toPay, asSold] = [bought.items[0], sold.items[0]]
  expect(toPay).toMatchObject({ canPay: true, commissionAmount: null })
  expect(asSold).toMatchObject({ id: toPay?.id, canPay: false, commissionAmount: 45_000 })
})

it('cancels an order even if the answer is lost and a second cancellation would be refused', async () => {
  const { ask } = await trainingPhone(running, athlete)
  const { items } = await ask(WorkoutOrderRepository, (orders) => orders.list({ role: 'member' }, null))
  const id = String(items.find(({ canCancel }) => canCancel)?.id)
  const refusal = { status: 409, body: { code: 'errors.conflict' } }
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: 'lost' })
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: refusal })
  await expect(ask(WorkoutOrderRepository, (orders) => orders.cancel(id))).resolves.toBeUndefined()
})

it('does not report an open order as cancelled because its last payment was cancelled', async () => {
  const { ask } = await trainingPhone(running, athlete)
  const list = () => ask(WorkoutOrderRepository, (orders) => orders.list({ role: 'member' }, null))
  const open = (await list()).items.find(({ canPay }) => canPay)
  const id = String(open?.id)
  const paymentIntent = await ask(WorkoutOrderRepository, (orders) => orders.createPaymentIntent(id))
  const { redirectUrl } = await ask(PaymentRepository, (payments) =>
    payments.create({ paymentIntent, idempotencyKey: crypto.randomUUID() }),
  )
  await fetch(`${redirectUrl}/refuse`, { method: 'POST', redirect: 'manual' })

  const cancel = () => ask(WorkoutOrderRepository, (orders) => orders.cancel(id))
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: 'refused' })
  await expect(cancel()).rejects.toThrow('errors.network')
  await cancel()
  expect((await list()).items.find((order) => order.id === id)?.status).toBe('Cancelled')
})

it('stores measurements and maxima, and returns them', async () => {
  const { ask } = await trainingPhone(running, athlete)
  const own = { categoryId, athleteId: null }
  const { items } = await ask(BodyMeasurementRepository, (measurements) => measurements.list(own, null))
  const [newest] = items
  if (!newest) throw new Error('Nothing was measured')
  const again = ask(BodyMeasurementRepository, (measurements) =>
    measurements.create(own, newest.date, { weightKg: 80 }),
  )
  await expect(again).rejects.toThrow('workout.measurements.date_exists')

  await ask(BodyMeasurementRepository, (measurements) => measurements.delete(own, newest))
  const id = await ask(BodyMeasurementRepository, (measurements) =>
    measurements.create(own, newest.date, { weightKg: 80, waistCm: 0 }),
  )
  const found = await ask(BodyMeasurementRepository, (measurements) => measurements.find(own, id))
  expect(found).toMatchObject({ date: newest.date, values: { weightKg: 80 } })
  const { last } = await ask(BodyMeasurementRepository, (measurements) =>
    measurements.getProgress(own, 'weightKg', {
      from: newest.date,
      to: newest.date,
    }),
  )
  expect(last).toEqual({ date: newest.date, value: 80 })

  const strength = await ask(OneRepMaxRepository, (records) => records.listMovements(own, null, 1))
  const movementId = String(strength.items[0]?.movementId)
  const record = { movementId, valueKg: 102.5, measuredAtUtc: new Date(), isCoachReported: false }
  await ask(OneRepMaxRepository, (records) => records.create(own, record))
  const history = await ask(OneRepMaxRepository, (records) => records.listHistory(own, movementId, null))
  expect(history.items[0]).toMatchObject({ valueKg: 102.5, isCoachReported: false })
})
