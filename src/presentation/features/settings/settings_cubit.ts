import { merge } from 'rxjs'
import type { SetNotificationsEnabledUseCase } from '@/application/settings/set_notifications_enabled_use_case'
import type { Language } from '@/core/texts/language'
import type { TextKey } from '@/core/texts/text_table'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { NotificationPermission } from '@/platform/notifications/notification_permission'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { Cubit } from '@/platform/state_holders/cubit'
import type { SettingsState } from './settings_state'

/**
 * The preferences of this device, wherever they are changed. Announces the key of an error message if the switch for
 * notifications could not be saved.
 */
export class SettingsCubit extends Cubit<SettingsState, TextKey> {
  private readonly switching = new AsyncMutex()

  constructor(
    private readonly preferences: Pick<
      UserPreferencesRepository,
      'locale' | 'localeStream' | 'setLocale' | 'notificationsEnabled' | 'notificationsEnabledStream'
    >,
    permission: Pick<NotificationPermission, 'state' | 'changes$'>,
    private readonly setNotificationsEnabled: Pick<SetNotificationsEnabledUseCase, 'call'>,
  ) {
    const lookAtNotifications = () => ({
      notificationsEnabled: preferences.notificationsEnabled && permission.state !== 'undecided',
      notificationsRefused: preferences.notificationsEnabled && permission.state === 'refused',
    })
    super({ language: preferences.locale, changingNotifications: false, ...lookAtNotifications() })
    this.own(preferences.localeStream.subscribe((language) => this.patch({ language })))
    this.own(
      merge(preferences.notificationsEnabledStream, permission.changes$).subscribe(() =>
        this.patch(lookAtNotifications()),
      ),
    )
  }

  readonly changeLanguage = (language: Language): Promise<void> => this.preferences.setLocale(language)

  /** Saves changes one after another, in the user's order. */
  readonly changeNotifications = (isEnabled: boolean): Promise<void> =>
    this.switching.synchronized(async () => {
      if (this.isClosed) return
      this.patch({ changingNotifications: true })
      const changed = await this.setNotificationsEnabled.call(isEnabled)
      this.patch({ changingNotifications: false })
      if (!changed.ok) this.announce('settings.notifications_save_failed')
    })
}
