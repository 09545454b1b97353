/*
 * Turns each arriving notification into a snack bar, provided that it still counts as news. The
 * same check runs again whenever the sign-in state, the conversation in front or the notification
 * preference changes, and the banner is removed once the check fails. Both paths share `shown`,
 * the one arrival that is checked again.
 */
import type { ReactNode } from 'react'
import { merge, type Observable } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { NotificationArrival } from '@/application/notifications/notification_arrivals'
import type { VisibleConversation } from '@/application/notifications/visible_conversation'
import type { PushNotification } from '@/domain/notifications/push_notification'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'

interface BannerServices {
  arrivals$: Observable<NotificationArrival>
  accounts: Pick<AuthStateManager, 'authStateStream' | 'captureSession'>
  conversations: Pick<VisibleConversation, 'current' | 'changes$'>
  preferences: Pick<UserPreferencesRepository, 'notificationsEnabled' | 'notificationsEnabledStream'>
  /** Returns the text of the banner for screen readers. */
  describe: (notification: PushNotification) => string
  build: (arrival: NotificationArrival) => ReactNode
  onOpen: (notification: PushNotification) => void
}

/**
 * Shows notifications as banners above the pages. Removes a banner when it is no longer news, for example because the
 * user has opened the conversation.
 */
export class NotificationBanners {
  /**
   * Only the latest arrival is kept: a new one replaces it, and later checks concern the new one
   * alone.
   */
  private shown: NotificationArrival | null = null

  constructor(private readonly services: BannerServices) {
    const { arrivals$, accounts, conversations, preferences } = services
    arrivals$.subscribe((arrival) => this.show(arrival))
    merge(accounts.authStateStream, conversations.changes$, preferences.notificationsEnabledStream).subscribe(
      () => {
        if (this.shown && !this.isNews(this.shown)) this.dismiss()
      },
    )
  }

  dismiss(): void {
    SnackBarHelper.dismiss(this)
    this.shown = null
  }

  private show(arrival: NotificationArrival): void {
    // An arrival that is not news is dropped, not queued, so it does not appear later when the
    // user leaves the conversation. A banner that is already shown stays.
    if (!this.isNews(arrival)) return
    const { describe, build, onOpen } = this.services
    const { notification } = arrival
    this.shown = arrival
    SnackBarHelper.show(describe(notification), {
      content: build(arrival),
      owner: this,
      onTap: () => onOpen(notification),
    })
  }

  private isNews({ accountId, notification: { categoryType, targetId } }: NotificationArrival): boolean {
    const { accounts, conversations, preferences } = this.services
    const inFront = conversations.current
    // Account and conversation must both match. If a chat with p is in front for account a, a
    // message from p to account b still gets a banner. With no conversation in front, nothing is
    // being read.
    const isBeingRead =
      categoryType === 'chat' && inFront?.accountId === accountId && inFront.conversationKey === targetId
    // The account does not have to be the one on screen. It is enough that a session can be
    // captured for it.
    return preferences.notificationsEnabled && accounts.captureSession(accountId) !== null && !isBeingRead
  }
}
