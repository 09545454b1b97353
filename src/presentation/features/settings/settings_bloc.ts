import type { SetNotificationsEnabledUseCase } from '@/application/settings/set_notifications_enabled_use_case'
import type { TextKey } from '@/core/texts/text_table'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { Bloc } from '@/platform/bloc/bloc'
import { ChangeLanguageEvent, ChangeNotificationsEvent, type SettingsEvent } from './settings_event'
import type { SettingsState } from './settings_state'

/** The preferences of this device as they are, also when they change elsewhere. Announces what could not be saved. */
export class SettingsBloc extends Bloc<SettingsEvent, SettingsState, TextKey> {
  constructor(
    preferences: Pick<
      UserPreferencesRepository,
      'locale' | 'localeStream' | 'setLocale' | 'notificationsEnabled' | 'notificationsEnabledStream'
    >,
    private readonly setNotificationsEnabled: Pick<SetNotificationsEnabledUseCase, 'call'>,
  ) {
    super({
      language: preferences.locale,
      notificationsEnabled: preferences.notificationsEnabled,
      changingNotifications: false,
    })
    this.own(preferences.localeStream.subscribe((language) => this.patch({ language })))
    this.own(
      preferences.notificationsEnabledStream.subscribe((notificationsEnabled) =>
        this.patch({ notificationsEnabled }),
      ),
    )
    this.on(ChangeLanguageEvent, ({ language }) => preferences.setLocale(language))
    this.on(ChangeNotificationsEvent, (event) => this.changeNotifications(event), { flow: 'sequential' })
  }

  private async changeNotifications({ isEnabled }: ChangeNotificationsEvent): Promise<void> {
    this.patch({ changingNotifications: true })
    const changed = await this.setNotificationsEnabled.call(isEnabled)
    this.patch({ changingNotifications: false })
    if (!changed.ok) this.announce('settings.notifications_save_failed')
  }
}
