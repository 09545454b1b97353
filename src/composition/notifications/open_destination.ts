import type { ReactNode } from 'react'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { resolveNotificationDestination } from '@/domain/notifications/notification_destination'
import type { PushNotification } from '@/domain/notifications/push_notification'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import { wait } from '@/platform/promises/wait'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { HomeTabs } from '@/presentation/app/pages/home_tabs'
import {
  chatRouteName,
  PrivateMessageRouteBuilder,
} from '@/presentation/features/chat/routing/private_message_route_builder'
import { AppUpdateCubit, forcedUpdateName } from '@/presentation/features/device/app_update_cubit'
import type { StillOpening } from '@/presentation/features/notifications/notification_opener'
import { NotificationsRouteBuilder } from '@/presentation/features/notifications/routing/notifications_route_builder'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'

interface Opened {
  readonly notification: PushNotification
  readonly accountId: string
  /** Loads the services for training, which otherwise load with the first page that needs them. */
  loadTraining: () => Promise<void>
}

/** Opens the page to which a notification leads, if there is one, for the account on screen. */
export async function openDestination(
  get: Lookup,
  { notification, accountId, loadTraining }: Opened,
  still: StillOpening,
): Promise<void> {
  const navigator = get(AppNavigator)
  const before = navigator.openRoutes
  const workspaces = get(AccountWorkspaces)
  const resolve = () =>
    resolveNotificationDestination(notification, accountId, workspaces.current(accountId).workspaces)
  let destination = resolve()
  // The notification may be about a workspace that this device does not know yet.
  if (destination.kind === 'appOnly' && notification.isWorkspaceBound) {
    await still(workspaces.refresh(accountId, { force: true }))
    destination = resolve()
  }
  const updates = get(AppUpdateCubit)
  if (destination.kind === 'update') void updates.offer()
  // While an update is required, no other page may open.
  const isTooOld = navigator.openRoutes.some(({ name }) => name === forcedUpdateName)
  if (destination.kind === 'update' || isTooOld) return

  if (destination.kind === 'program') {
    await still(loadTraining())
    const assignment = await still(get(WorkoutAssignmentRepository).get(notification.targetId))
    if (!assignment.ok) throw assignment.failure
    const { athleteId, categoryId } = assignment.value
    if (athleteId !== accountId || categoryId !== destination.workspace.categoryId) return
  }
  // The user has opened another page in the meantime.
  if (navigator.openRoutes.some((route) => route.kind === 'page' && !before.includes(route))) return
  if ('workspace' in destination) {
    await still(workspaces.select(accountId, destination.workspace.id, 'notification'))
  }

  const open = (build: () => ReactNode) => {
    const name = `notification/${accountId}/${notification.id}`
    if (navigator.returnTo(name)) return
    leavePages(navigator)
    void navigator.push(build, { name })
  }
  switch (destination.kind) {
    case 'appOnly':
      return
    case 'chat': {
      const chat = { accountId, peerId: destination.userId }
      if (!navigator.openRoutes.some(({ name }) => name === chatRouteName(chat))) leavePages(navigator)
      return get(PrivateMessageRouteBuilder).openChat(chat, { isAtNewest: true })
    }
    case 'inbox':
      return open(() => get(NotificationsRouteBuilder).buildInbox(accountId))
    case 'home':
      return get(HomeTabs).select(accountId, 'home')
    case 'requests': {
      const { requestDirection: direction } = destination
      return open(() => get(SportsProfileRouteBuilder).buildRequests({ accountId, direction }))
    }
    case 'profile': {
      const { userId, workspace } = destination
      const { categoryId } = workspace
      const coach = { accountId, userId, categoryId, role: 'mentor' } as const
      return open(() => get(SportsProfileRouteBuilder).buildProfile(coach))
    }
    case 'athletes': {
      const { workspace } = destination
      return open(() => get(CoachingRouteBuilder).buildAthletes({ accountId, workspace }))
    }
    case 'program': {
      const { workspace } = destination
      const assignmentId = notification.targetId
      return open(() => get(TrainingRouteBuilder).buildAssignment({ accountId, workspace, assignmentId }))
    }
  }
}

/** Closes the open pages, so that "back" leads home. Does nothing if a form is half-written or a workout is running. */
function leavePages(navigator: AppNavigator): void {
  if (!navigator.isHeld) navigator.popToFirst()
}

/**
 * Closes all pages, and returns whether that was possible. Asks before a workout or a half-written form closes, and
 * waits while a page is saving or sending something. If the page is still open then, the user stays there: to go on
 * writing, or to see why it has failed.
 */
export async function goHome(navigator: AppNavigator, still: StillOpening): Promise<boolean> {
  // A mode in which nothing can be lost ends with its page.
  const findTop = () => navigator.openRoutes.findLast(({ kind, isHeld }) => kind !== 'mode' || isHeld)
  for (let top = findTop(); top; top = findTop()) {
    const isWorkout = top.isBusy && !top.holdsBack
    if (isWorkout && !(await still(ConfirmationDialog.show(navigator, leavingWorkout)))) return false
    if (!top.refusesBack) {
      navigator.close(top)
      continue
    }
    const question = findTop()
    // The page neither asks nor saves, so nothing is lost. A step of a sign-in, for example, closes with the account.
    if (question === top && !top.isBusy) return true
    if (question !== top) await still(question?.result)
    // After the answer, the form needs a moment to close or to begin saving.
    do await still(Promise.race([top.result, wait(1_000)]))
    while (navigator.isOpen(top) && top.isBusy)
    if (findTop() === top) return false
  }
  navigator.popToFirst()
  return true
}

const leavingWorkout = {
  title: 'workout.session.title',
  message: 'notifications.leave_workout',
  confirm: 'notifications.open',
} as const
