import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { NotificationPermission } from '@/platform/notifications/notification_permission'
import type { Preferences } from '@/platform/preferences/preferences'

const askedKey = 'notifications_asked'

/** Asks once whether the phone may notify, when its user begins to wait for an answer. Afterwards the settings do. */
export class NotificationQuestion {
  constructor(
    private readonly permission: NotificationPermission,
    private readonly preferences: Pick<UserPreferencesRepository, 'notificationsEnabled'>,
    private readonly memory: Preferences,
  ) {}

  async ask(): Promise<void> {
    // A message can also go long after the tap: when its file has come up, or with the next start.
    const isOpen = this.permission.canAsk && !this.memory.getBoolean(askedKey)
    if (!isOpen || !this.preferences.notificationsEnabled) return
    await Promise.all([this.permission.request(), this.memory.set(askedKey, true)])
  }
}
