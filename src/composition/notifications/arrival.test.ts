import { afterEach, describe, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { VisibleConversation } from '@/application/notifications/visible_conversation'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { createNewAssignment } from '@/composition/workout/new_assignment'
import { forAccount } from '@/core/context/account_context'
import { PushNotification } from '@/domain/notifications/push_notification'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import { AppNavigator, type Route } from '@/platform/navigation/navigator'
import { HomeTabs } from '@/presentation/app/pages/home_tabs'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { chatRouteName } from '@/presentation/features/chat/routing/private_message_route_builder'
import { NotificationOpener } from '@/presentation/features/notifications/notification_opener'
import { NotificationsRouteBuilder } from '@/presentation/features/notifications/routing/notifications_route_builder'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'

const phones = connectedPhones()

afterEach(() => SnackBarHelper.dismiss())

const banner = () => SnackBarHelper.slot.current$.value

async function takePhone() {
  const phone = await phones.take()
  const { get, device } = phone
  const say = (text: string) => phones.services.residents.say(coach.id, text)
  /** Leaves a notification for the page, as the service worker does after a push message. */
  const push = (messageId: string) => {
    const conversation = { accountId: coach.id, peerId: friend.id }
    const notification = PushNotification.fromChat(conversation, messageId, Date.now())
    device.notifications.leave({ kind: 'arrived', payload: notification?.data })
  }
  return { get, device, say, push }
}

it('notifies only once of each message, whether push or socket brings it first, and not while its chat is open', async () => {
  const { get, device, say, push } = await takePhone()
  push('before the message itself')
  await expect.poll(() => banner()?.message).toBe('پیام جدید\nیک پیام جدید دارید.')
  SnackBarHelper.dismiss()
  say('سلام')
  await expect.poll(banner).not.toBeNull()

  const leave = get(VisibleConversation).show(coach.id, friend.id)
  expect(banner()).toBeNull()
  leave()
  device.lifecycle.setVisible(false)
  const hidden = say('کجایی؟')
  await expect.poll(() => device.notifications.shown.map(({ eventId }) => eventId)).toEqual([hidden])
  device.lifecycle.setVisible(true)
  push(hidden)
  get(VisibleConversation).show(coach.id, friend.id)
  await expect.poll(() => device.notifications.shown.length).toBe(0)
  expect(banner()).toBeNull()
})

it('loads the workspaces again when a push message announces that they have changed', async () => {
  const { get, device } = await phones.take()
  const asked = () => phones.services.received.find('GET', '*/MyWorkspaces').length
  await get(AccountWorkspaces).refresh(coach.id)
  const before = asked()
  const payload = {
    ...PushNotification.fromChat({ accountId: coach.id, peerId: friend.id }, 'm', Date.now())?.data,
    category: 'BusinessEvent',
    eventType: 'WorkspaceMembershipRenewed',
  }
  device.notifications.leave({ kind: 'arrived', payload })
  await expect.poll(asked).toBeGreaterThan(before)
})

const targetId = '0000000a-0000-4000-8000-000000000001'

/** Returns a function that taps a notification, and then returns the page in front and how many are open. */
async function tapper({ get }: ConnectedPhone, accountId: string) {
  await get(AccountWorkspaces).refresh(accountId)
  const readiness = get(AccountNavigationReadiness)
  readiness.begin(accountId)
  readiness.startupReady(accountId)
  const navigator = get(AppNavigator)
  const said: unknown[] = []
  const listen = <Builder extends object>(builder: Builder, page: keyof Builder & string) =>
    Object.assign(builder, { [page]: (of: unknown) => void said.push(page, of) })
  listen(get(SportsProfileRouteBuilder), 'buildRequests')
  listen(get(SportsProfileRouteBuilder), 'buildProfile')
  listen(get(CoachingRouteBuilder), 'buildAthletes')
  listen(get(TrainingRouteBuilder), 'buildAssignment')
  listen(get(NotificationsRouteBuilder), 'buildInbox')

  const read = () => {
    said.length = 0
    navigator.openRoutes.at(-1)?.build()
    return [...said, navigator.openRoutes.length]
  }
  const tap = async (navigationType: string, more: Record<string, string> = {}) => {
    const notification = PushNotification.parseShown({
      schemaVersion: '2',
      notificationId: navigationType,
      eventId: navigationType,
      eventType: 'GeneralAnnouncement',
      category: 'BusinessEvent',
      recipientUserId: accountId,
      expiresAt: '1',
      navigationType,
      targetId,
      ...more,
    })
    if (notification) await get(NotificationOpener).open(notification)
    return read()
  }
  return Object.assign(tap, { read })
}

/** Lets the coach assign a program to the athlete, and returns the id of the assignment. */
async function assignProgram({ get }: ConnectedPhone): Promise<string | null | undefined> {
  const { id: categoryId } = bodybuilding
  await get(AccountWorkspaces).refresh(coach.id)
  const programs = forAccount(coach.id, get(WorkoutProgramRepository))
  const found = await programs.list({ categoryId, query: '', isArchived: false, isAssignable: true }, null)
  const weekly = found.ok && found.value.items.find(({ scheduleType }) => scheduleType === 'Weekly')
  const form = createNewAssignment(get, {
    accountId: coach.id,
    workspace: { categoryId },
    programId: weekly ? weekly.id : '',
    athleteId: athlete.id,
  })
  await form.load()
  form.writeAmount('0')
  const assignment = form.compose()
  return assignment && form.send(assignment)
}

const workspaceIn = ({ get }: ConnectedPhone, accountId: string) =>
  get(AccountWorkspaces)
    .current(accountId)
    .workspaces.find(({ categoryId }) => categoryId === bodybuilding.id)

it('a tapped notification opens the page that belongs to it', async () => {
  const phone = await phones.take()
  const { get } = phone
  const accountId = coach.id
  const tap = await tapper(phone, accountId)
  const asCoach = { categoryId: bodybuilding.id, workspaceRole: 'mentor' }
  const requests = await tap('CollaborationRequests', { ...asCoach, requestDirection: 'outgoing' })
  expect(requests).toEqual(['buildRequests', { accountId, direction: 'outgoing' }, 1])
  const workspace = workspaceIn(phone, accountId)
  expect(await tap('Athletes', asCoach)).toEqual(['buildAthletes', { accountId, workspace }, 1])
  expect(await tap('SystemMessages')).toEqual(['buildInbox', accountId, 1])
  get(HomeTabs).select(accountId, 'chats')
  expect(await tap('SportsHome', asCoach)).toEqual([0])
  expect(get(HomeTabs).of(accountId)).toBe('home')
})

it('a tapped notification that leads home closes a workout only if its user agrees', async () => {
  const phone = await phones.take()
  const tap = await tapper(phone, coach.id)
  const navigator = phone.get(AppNavigator)
  navigator.open(() => null).hold()
  navigator.open(() => null)
  const tapAndAnswer = async (answer: boolean) => {
    const opening = tap('SportsHome', { categoryId: bodybuilding.id, workspaceRole: 'mentor' })
    await expect.poll(() => navigator.openRoutes.map(({ kind }) => kind)).toEqual(['page', 'dialog'])
    navigator.pop(answer)
    return opening
  }
  expect(await tapAndAnswer(false)).toEqual([1])
  expect(await tapAndAnswer(true)).toEqual([0])
})

it.each<[string, (page: Route) => unknown]>([
  ['a half-written form', (page) => page.addRefusal(() => true)],
  ['a workout', (page) => page.hold()],
])('a tapped notification opens its page above %s', async (_, hold) => {
  const phone = await phones.take()
  const accountId = coach.id
  const conversation = { accountId, peerId: friend.id }
  const chat = chatRouteName(conversation)
  const navigator = phone.get(AppNavigator)
  navigator.open(() => null, { name: chat })
  hold(navigator.open<unknown>(() => null, { name: 'held' }))

  const tap = await tapper(phone, accountId)
  expect(await tap('SystemMessages')).toEqual(['buildInbox', accountId, 3])
  // The same notification once more: its page does not open twice.
  expect(await tap('SystemMessages')).toEqual(['buildInbox', accountId, 3])

  // The user taps a notification in the phone's list, outside of the application.
  const payload = PushNotification.fromChat(conversation, 'm', 0)?.data
  phone.device.notifications.leave({ kind: 'opened', payload })
  await expect.poll(() => navigator.openRoutes.at(-1)?.name).toBe(chat)
  expect(navigator.openRoutes.map(({ name }) => name)).toContain('held')
})

it('a tapped notification finds a workspace that this phone did not know yet', async () => {
  phones.services.faults.order({
    method: 'GET',
    path: '*/MyWorkspaces',
    times: 9,
    answer: { status: 200, body: { data: [] } },
  })
  const phone = await phones.take()
  const tap = await tapper(phone, coach.id)
  expect(workspaceIn(phone, coach.id)).toBeUndefined()
  phones.services.faults.clear()
  const [page] = await tap('Athletes', { categoryId: bodybuilding.id, workspaceRole: 'mentor' })
  expect(page).toBe('buildAthletes')
})

describe('a notification for another account', () => {
  /** Opens a form on the screen of one account. Returns it with a function that taps a notification for another one. */
  const openForm = async () => {
    const phone = await phones.take()
    await phones.signIn(phone, athlete)
    const [accounts, navigator] = [phone.get(AuthStateManager), phone.get(AppNavigator)]
    const payload = PushNotification.fromChat({ accountId: coach.id, peerId: friend.id }, 'm', 0)?.data
    const tap = () => phone.device.notifications.leave({ kind: 'opened', payload })
    return { accounts, navigator, form: navigator.open<unknown>(() => null), tap }
  }

  it('asks before it closes a half-written form, and again when it is tapped again', async () => {
    const { accounts, navigator, form, tap } = await openForm()
    form.addRefusal(() => {
      const question = navigator.push<boolean>(() => null, { kind: 'dialog' })
      void question.then((mayClose) => mayClose && navigator.close(form))
      return true
    })
    for (const mayClose of [false, true]) {
      tap()
      await expect.poll(() => navigator.openRoutes.map(({ kind }) => kind)).toEqual(['page', 'dialog'])
      expect(accounts.currentUserId).toBe(athlete.id)
      navigator.pop(mayClose)
      await vi.advanceTimersByTimeAsync(1000)
    }
    await expect.poll(() => accounts.currentUserId).toBe(coach.id)
  })

  it('waits until a form has been saved', async () => {
    const { accounts, navigator, form, tap } = await openForm()
    form.hold()
    form.addRefusal(() => true)
    const above = navigator.open<unknown>(() => null)
    tap()
    await expect.poll(() => navigator.isOpen(above)).toBe(false)
    await vi.advanceTimersByTimeAsync(5000)
    expect([navigator.isOpen(form), accounts.currentUserId]).toEqual([true, athlete.id])
    navigator.close(form)
    await expect.poll(() => accounts.currentUserId).toBe(coach.id)
  })
})

it('a tapped notification leads an athlete to their own program, or to the coach who has answered', async () => {
  const phone = await phones.take(athlete)
  const accountId = athlete.id
  const tap = await tapper(phone, accountId)
  const workspace = workspaceIn(phone, accountId)
  const inSport = { categoryId: bodybuilding.id, workspaceRole: 'member' }
  // The notification is about a program that was deleted.
  expect(await tap('TrainingProgram', inSport)).toEqual([0])
  expect(banner()?.type).toBe('warning')

  SnackBarHelper.dismiss()
  const assignmentId = await assignProgram(await phones.take())
  await expect.poll(() => banner()?.message).toMatch(/^برنامه تمرینی جدید\n/)
  banner()?.onTap?.()
  const navigator = phone.get(AppNavigator)
  await expect.poll(() => navigator.openRoutes.length).toBe(1)
  expect(tap.read()).toEqual(['buildAssignment', { accountId, workspace, assignmentId }, 1])

  /** Taps the notification, and opens or closes a page while the program is loading. */
  const tapAnd = async (move: () => unknown) => {
    const { faults, received } = phones.services
    received.clear()
    faults.order({ method: 'GET', path: `*/${assignmentId}`, delay: 200 })
    const loading = tap('TrainingProgram', { ...inSport, targetId: String(assignmentId) })
    await expect.poll(() => received.find('GET', `*/${assignmentId}`).length).toBe(1)
    move()
    return loading
  }
  expect(await tapAnd(() => navigator.pop())).toEqual(['buildAssignment', expect.anything(), 1])
  await tapAnd(() => navigator.open(() => null, { name: 'gone on to' }))
  expect(navigator.openRoutes.at(-1)?.name).toBe('gone on to')

  const answer = { eventType: 'CollaborationApproved', counterpartUserId: coach.id }
  const coachPage = await tap('CollaborationRequests', { ...inSport, ...answer })
  const { categoryId } = inSport
  expect(coachPage).toEqual(['buildProfile', { accountId, userId: coach.id, categoryId, role: 'mentor' }, 1])
})
