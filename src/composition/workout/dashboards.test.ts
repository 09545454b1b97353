import { expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { runningServices } from '@/composition/test/running_services'
import { signIn } from '@/composition/test/signed_in_phone'
import { trainingPhone } from '@/composition/test/training_phone'
import { forAccount } from '@/core/context/account_context'
import { PushNotification } from '@/domain/notifications/push_notification'
import { PaymentPaidDomainEvent } from '@/domain/payments/payment_paid_domain_event'
import { RelationshipChangedEvent } from '@/domain/sports_profile/relationship_changed_event'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { DashboardListsRepository } from '@/domain/workout/dashboards/dashboard_lists_repository'
import { DashboardRepository } from '@/domain/workout/dashboards/dashboard_repository'
import type { DashboardScope } from '@/domain/workout/dashboards/dashboard_snapshot'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { athlete, coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'

const running = runningServices()

const categoryId = bodybuilding.id
const ofCoach: DashboardScope = { accountId: coach.id, categoryId, role: 'mentor' }
const ofAthlete: DashboardScope = { accountId: athlete.id, categoryId, role: 'member' }

async function home(person: typeof coach, scope: DashboardScope) {
  const phone = await trainingPhone(running, person)
  const dashboards = phone.services.get(DashboardRepository)
  const told = vi.fn()
  dashboards.watchChanges(scope).subscribe(told)
  return {
    ...phone,
    dashboards,
    /** Called after each change that may have outdated the numbers. */
    told,
    stored: () => dashboards.getStored(scope),
    refresh: () => dashboards.refresh(scope),
  }
}

it('has the last numbers at once, and marks them as outdated after a change', async () => {
  const { ask, stored, refresh, told } = await home(coach, ofCoach)
  expect(await stored()).toEqual({ snapshot: null, isOutdated: true })
  const [fresh, joined] = await Promise.all([refresh(), refresh()])
  expect(joined).toBe(fresh)
  expect(running.services.received.find('GET', '*/mentor-dashboard/summary')).toHaveLength(1)
  const { snapshot, isOutdated } = await stored()
  expect(isOutdated).toBe(false)
  expect(fresh).toEqual({ ok: true, value: snapshot })

  const filter = { categoryId, query: '', isArchived: false, isAssignable: true }
  const { items } = await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))
  // The copy is a draft until it is saved, so it does not change the numbers yet.
  const [program] = items
  if (!program) throw new Error('There is no program')
  const copy = await ask(WorkoutProgramRepository, (programs) => programs.clone(program))
  expect(told).not.toHaveBeenCalled()
  const saved = await ask(WorkoutProgramRepository, (programs) => programs.update(copy, copy))
  expect(told).toHaveBeenCalledTimes(1)
  expect(await stored()).toEqual({ snapshot, isOutdated: true })

  await refresh()
  const again = await ask(WorkoutProgramRepository, (programs) => programs.update(saved, saved))
  expect(told).toHaveBeenCalledTimes(1)
  await ask(WorkoutProgramRepository, (programs) => programs.setArchived(again, true))
  await ask(WorkoutProgramRepository, (programs) => programs.delete(copy.id))
  expect(told).toHaveBeenCalledTimes(2)
})

it('marks the numbers as outdated after a change whose answer was lost', async () => {
  const { ask, stored, refresh } = await home(coach, ofCoach)
  const filter = { categoryId, query: '', isArchived: false, isAssignable: true }
  const { items } = await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))
  await refresh()
  running.services.faults.order({ method: 'PATCH', path: '*/archive', times: 9, answer: 'lost' })
  running.services.faults.order({ method: 'GET', path: '*/Workouts/programs/*', times: 9, answer: 'refused' })
  const [first] = items
  if (!first) throw new Error('There is no program')
  await expect(
    ask(WorkoutProgramRepository, (programs) => programs.setArchived(first, true)),
  ).rejects.toThrow()
  expect(await stored()).toMatchObject({ isOutdated: true })
})

it('does not accept numbers that were requested before a change', async () => {
  const { services, stored, refresh, told } = await home(athlete, ofAthlete)
  await refresh()
  const { snapshot } = await stored()
  running.services.faults.order({ method: 'GET', path: '*/member-dashboard/summary', delay: 200 })
  const asked = refresh()
  services.get(DomainEventPublisher).publish(new RelationshipChangedEvent(athlete.id, categoryId))
  await expect.poll(() => told).toHaveBeenCalledTimes(1)
  expect(await asked).toMatchObject({ ok: false })
  expect(await stored()).toEqual({ snapshot, isOutdated: true })
  expect((await refresh()).ok).toBe(true)
  expect(await stored()).toMatchObject({ isOutdated: false })
})

it('marks the numbers as outdated after a payment, and after notifications about what others have done', async () => {
  const { services, dashboards, told } = await home(athlete, ofAthlete)
  services.get(DomainEventPublisher).publish(new PaymentPaidDomainEvent(athlete.id, 'p1'))
  await expect.poll(() => told).toHaveBeenCalledTimes(1)
  const hear = ({ accountId, role: workspaceRole }: DashboardScope) => {
    const message = {
      ...{ eventId: 'e1', eventType: 'ProgramAssigned', schemaVersion: '2' },
      navigation: { type: 'TrainingProgram', targetId: crypto.randomUUID() },
      metadata: { categoryId, workspaceRole },
    }
    const notification = PushNotification.fromSystemMessage(message, accountId, Date.now())
    if (!notification) throw new Error('It is no notification')
    services.get(NotificationArrivals).hear(notification)
  }
  // The same event often arrives twice, by push and by socket.
  hear(ofAthlete)
  hear(ofAthlete)
  await expect.poll(() => told).toHaveBeenCalledTimes(2)

  await signIn(services.get, running, coach)
  const coachTold = vi.fn()
  dashboards.watchChanges(ofCoach).subscribe(coachTold)
  hear(ofCoach)
  expect(coachTold).toHaveBeenCalledTimes(1)
})

it('marks the numbers as outdated when the phone is online again, because it may have missed changes', async () => {
  const { device, stored, refresh, told } = await home(athlete, ofAthlete)
  await refresh()
  device.connectivity.setOnline(false)
  expect(await stored()).toMatchObject({ isOutdated: false })
  device.connectivity.setOnline(true)
  expect(told).toHaveBeenCalledTimes(1)
  expect(await stored()).toMatchObject({ isOutdated: true })
})

it('marks the numbers as outdated when an order is cancelled, but not when its payment begins', async () => {
  const { ask, told } = await home(athlete, ofAthlete)
  const list = () =>
    ask(WorkoutOrderRepository, (orders) => orders.list({ role: 'member', categoryId, status: null }, null))
  const { items } = await list()
  const open = items.find(({ canPay }) => canPay)
  await ask(WorkoutOrderRepository, (orders) => orders.createPaymentIntent(String(open?.id)))
  await list()
  expect(told).not.toHaveBeenCalled()
  await ask(WorkoutOrderRepository, (orders) => orders.cancel(String(open?.id)))
  expect(told).toHaveBeenCalledTimes(1)
})

it('deletes the numbers when the account may no longer see them', async () => {
  const { services, stored, refresh } = await home(coach, ofCoach)
  const refuse = (status: number) =>
    running.services.faults.order({ method: 'GET', path: '*/summary', answer: { status } })
  await refresh()
  refuse(500)
  await refresh()
  expect((await stored()).snapshot).not.toBeNull()
  refuse(403)
  expect(await refresh()).toMatchObject({ failure: { name: 'ForbiddenFailure' } })
  expect((await stored()).snapshot).toBeNull()

  await refresh()
  await services.get(AuthStateManager).logoutAccount(coach.id)
  expect(await stored()).toEqual({ snapshot: null, isOutdated: true })
  expect(await refresh()).toMatchObject({ ok: false })
})

it('shows a session as started or completed before the service knows of it', async () => {
  const { ask, services, stored, refresh } = await home(athlete, ofAthlete)
  const today = async () => {
    const { snapshot } = await stored()
    if (snapshot?.statistics.role !== 'member') throw new Error('No numbers of an athlete')
    return snapshot.statistics
  }
  await refresh()
  const { todaySession } = await today()
  if (!todaySession) throw new Error('Nothing is due today')
  const { assignmentId, sessionId } = todaySession
  expect(todaySession.status).toBe('NotStarted')
  running.services.faults.order({ method: 'PUT', path: '*/reports/*', times: 99, answer: 'refused' })
  await ask(WorkoutAssignmentRepository, (assignments) => assignments.get(assignmentId))
  const preview = await ask(WorkoutRunRepository, (runs) => runs.preview(assignmentId, sessionId))
  const runId = await ask(WorkoutRunRepository, (runs) => runs.create(preview))
  expect((await today()).todaySession?.status).toBe('NotStarted')
  await ask(WorkoutRunRepository, (runs) => runs.start(runId))
  expect((await today()).todaySession?.status).toBe('InProgress')
  const lists = forAccount(athlete.id, services.get(DashboardListsRepository))
  const ofDay = await lists.listDailySessions({ categoryId, day: new Date() }, null)
  expect(ofDay).toMatchObject({ value: { items: [{ sessionId, status: 'InProgress' }] } })

  await ask(WorkoutRunRepository, (runs) => runs.advance(runId, 0, ''))
  const wrong = 2 * 86_400_000
  vi.setSystemTime(Date.now() + wrong)
  await ask(WorkoutRunRepository, (runs) => runs.finish(runId, { totalStages: 1, notes: '' }))
  vi.setSystemTime(Date.now() - wrong)
  expect(await today()).toMatchObject({ todaySession: { status: 'Completed' }, todayCompletedCount: 1 })
  vi.useRealTimers()
})
