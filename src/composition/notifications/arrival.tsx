import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { VisibleConversation } from '@/application/notifications/visible_conversation'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Failure } from '@/core/errors/failure'
import { Guard } from '@/core/errors/guard'
import { Translate } from '@/core/texts/translate'
import { PrivateMessageReceivedEvent } from '@/domain/chat/messages/receiving_events'
import { NotificationMailbox } from '@/domain/notifications/notification_mailbox'
import { NotificationReceipts } from '@/domain/notifications/notification_receipts'
import { PushNotification } from '@/domain/notifications/push_notification'
import { SystemNotifications } from '@/domain/notifications/system_notifications'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { NotificationReceiptsImpl } from '@/infrastructure/notifications/notification_receipts_impl'
import { deviceClock } from '@/platform/calendar/device_time'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { NotificationBanner } from '@/presentation/features/notifications/notification_banner'
import { NotificationBanners } from '@/presentation/features/notifications/notification_banners'
import {
  NotificationOpener,
  NotificationOpenerImpl,
} from '@/presentation/features/notifications/notification_opener'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { goHome, openDestination } from './open_destination'

/** Notifications that reach this device: how they are shown, and what they open. */
export const arrival: Subsystem = {
  register(services) {
    const training = services.onFirstUse(
      async () => null,
      () => import('@/composition/workout/workout_services'),
    )
    services.addClass(NotificationReceiptsImpl, AppDatabase)
    services.add(NotificationReceipts, (get) => get(NotificationReceiptsImpl))
    services.add(
      NotificationArrivals,
      (get) =>
        new NotificationArrivals({
          accounts: get(AuthStateManager),
          workspaces: get(AccountWorkspaces),
          preferences: get(UserPreferencesRepository),
          receipts: get(NotificationReceipts),
          lifecycle: get(AppLifecycle),
          system: get(SystemNotifications),
        }),
    )
    services.add(
      NotificationBanners,
      (get) =>
        new NotificationBanners({
          arrivals$: get(NotificationArrivals).inSight$,
          accounts: get(AuthStateManager),
          conversations: get(VisibleConversation),
          preferences: get(UserPreferencesRepository),
          describe(notification) {
            const { title, body } = notification.content.resolve(translateOf(get))
            return `${title}\n${body}`
          },
          build: (arrival) => <NotificationBanner {...arrival} />,
          onOpen: (notification) => void get(NotificationOpener).open(notification),
        }),
    )
    services.add(
      NotificationOpener,
      (get) =>
        new NotificationOpenerImpl({
          accounts: get(AuthStateManager),
          goHome: (still) => goHome(get(AppNavigator), still),
          waitUntilReady: (accountId) => get(AccountNavigationReadiness).wait(accountId),
          workspaceSelections: get(WorkspaceSelectionRepository).selectionChanges,
          showPage(notification, accountId, still) {
            get(NotificationBanners).dismiss()
            return openDestination(get, { notification, accountId, loadTraining: training.preload }, still)
          },
          onError(error) {
            const isFailure = error instanceof Failure
            if (!isFailure) get(Guard).capture(error, 'NotificationOpener')
            const messageKey = isFailure ? error.messageKey : 'notifications.target_unavailable'
            SnackBarHelper.show(translateOf(get).get(messageKey), { type: 'warning' })
          },
        }),
    )
  },

  start(get) {
    const arrivals = get(NotificationArrivals)
    const mailbox = get(NotificationMailbox)
    const system = get(SystemNotifications)
    const guard = get(Guard)
    get(NotificationBanners)

    /**
     * With `isJustNow`, notifications that have arrived get a banner. Without it, they get none, because they came
     * while nobody was looking.
     */
    const readLetters = async ({ isJustNow = false } = {}) => {
      for (const { kind, payload } of await mailbox.take()) {
        const notification = PushNotification.parseShown(payload)
        if (!notification) continue
        if (kind === 'arrived' && isJustNow) await arrivals.push(notification)
        else arrivals.hear(notification)
        if (kind === 'opened') void get(NotificationOpener).open(notification)
      }
    }
    mailbox.delivered$.subscribe(
      () => void guard.runBoundary(() => readLetters({ isJustNow: true }), 'Notifications.delivered'),
    )
    const tasks = get(StartupTasks)
    tasks.addAfterFirstFrame('Notifications', readLetters)
    tasks.addOnResume('Notifications', readLetters)

    const keepNames = async () => mailbox.keepNames(await get(NotificationReceiptsImpl).namesInChats())
    tasks.addCleanup('Notifications.names', keepNames)
    get(AppLifecycle).hidden$.subscribe(() => void guard.runBoundary(keepNames, 'Notifications.names'))

    get(DomainEventStream)
      .on(PrivateMessageReceivedEvent)
      .subscribe(({ message: { userAccountId: accountId, senderId: peerId, messageId } }) => {
        const notification =
          messageId && PushNotification.fromChat({ accountId, peerId }, messageId, deviceClock.now())
        if (notification) void guard.runBoundary(() => arrivals.tell(notification), 'Notifications.message')
      })
    get(VisibleConversation).changes$.subscribe((inFront) => {
      if (inFront) void system.closeConversation(inFront.accountId, inFront.conversationKey)
    })
    get(AccountHooks).loggedOut.push((accountId) => void system.closeAccount(accountId))
  },
}

const translateOf = (get: Lookup) => new Translate(get(UserPreferencesRepository).locale)
