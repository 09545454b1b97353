import type { SetNotificationsEnabledUseCase } from '@/application/use_cases/settings/set_notifications_enabled_use_case'
import type { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { Bloc } from '@/platform/bloc/bloc'
import { ChangeLanguageEvent, ChangeNotificationsEvent, type SettingsEvent } from './settings_event'
import type { SettingsState } from './settings_state'

/** The preferences of this device as they are, also when they change elsewhere. */
export class SettingsBloc extends Bloc<SettingsEvent, SettingsState> {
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
      errorKey: null,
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
    this.patch({ changingNotifications: true, errorKey: null })
    const changed = await this.setNotificationsEnabled.call(isEnabled)
    this.patch({
      changingNotifications: false,
      errorKey: changed.ok ? null : 'settings.notifications_save_failed',
    })
  }
}
