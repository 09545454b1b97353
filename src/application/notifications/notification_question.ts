import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { NotificationPermission } from '@/platform/notifications/notification_permission'
import type { Preferences } from '@/platform/preferences/preferences'

const askedKey = 'notifications_asked'

/**
 * Asks for the permission to notify, once: when the user has sent something and first waits for an answer. Later, the
 * settings page asks.
 */
export class NotificationQuestion {
  constructor(
    private readonly permission: NotificationPermission,
    private readonly preferences: Pick<UserPreferencesRepository, 'notificationsEnabled'>,
    private readonly memory: Preferences,
  ) {}

  async ask(): Promise<void> {
    // `canAsk` is false if the last tap was some time ago: the message may have waited for an upload or a restart.
    const isOpen = this.permission.canAsk && !this.memory.getBoolean(askedKey)
    if (!isOpen || !this.preferences.notificationsEnabled) return
    await Promise.all([this.permission.request(), this.memory.set(askedKey, true)])
  }
}
