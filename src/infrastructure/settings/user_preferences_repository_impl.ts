import { Subject } from 'rxjs'
import type { Guard } from '@/core/errors/guard'
import type { Language } from '@/core/texts/language'
import { readLanguage } from '@/core/texts/read_language'
import { readThemeMode, type ThemeMode } from '@/core/theme/theme_mode'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { Preferences } from '@/platform/preferences/preferences'
import { lastUserIdKey } from './last_user_id_key'
import { pendingAccountLogouts, pendingLogoutPrefix } from './pending_account_logouts'

export class UserPreferencesRepositoryImpl extends UserPreferencesRepository {
  private readonly themeModes = new Subject<ThemeMode>()
  private readonly locales = new Subject<Language>()
  private readonly notifications = new Subject<boolean>()

  readonly themeModeStream = this.themeModes.asObservable()
  readonly localeStream = this.locales.asObservable()
  readonly notificationsEnabledStream = this.notifications.asObservable()

  // Values that could not be stored still apply until the application ends.
  themeMode: ThemeMode
  locale: Language
  lastUserId: string | null

  constructor(
    private readonly preferences: Preferences,
    private readonly guard: Guard,
  ) {
    super()
    this.themeMode = readThemeMode(preferences)
    this.locale = readLanguage(preferences)
    this.lastUserId = preferences.getString(lastUserIdKey)
  }

  setThemeMode(mode: ThemeMode): Promise<void> {
    return this.observe('setThemeMode', async () => {
      await this.preferences.set('theme_mode', mode)
      this.themeMode = mode
      this.themeModes.next(mode)
    })
  }

  setLocale(locale: Language): Promise<void> {
    return this.observe('setLocale', async () => {
      await this.preferences.set('locale', locale)
      this.locale = locale
      this.locales.next(locale)
    })
  }

  get notificationsEnabled(): boolean {
    return this.preferences.getBoolean('notifications_enabled') ?? true
  }

  setNotificationsEnabled(enabled: boolean): Promise<void> {
    return this.observe('setNotificationsEnabled', async () => {
      const stored = await this.preferences.set('notifications_enabled', enabled)
      if (!stored) throw new Error('Notification preference could not be saved.')
      this.notifications.next(enabled)
    })
  }

  setLastUserId(userId: string | null): Promise<void> {
    return this.observe('setLastUserId', async () => {
      await (userId === null
        ? this.preferences.remove(lastUserIdKey)
        : this.preferences.set(lastUserIdKey, userId))
      this.lastUserId = userId
    })
  }

  get pendingAccountLogouts(): ReadonlySet<string> {
    return pendingAccountLogouts(this.preferences)
  }

  setAccountLogoutPending(userId: string, pending: boolean): Promise<void> {
    return this.observe('setAccountLogoutPending', async () => {
      const key = pendingLogoutPrefix + userId
      if (pending) {
        if (!(await this.preferences.set(key, true)))
          throw new Error('Account logout could not be persisted.')
      } else if (!(await this.preferences.remove(key))) {
        throw new Error('Account logout marker could not be cleared.')
      }
    })
  }

  private observe(operation: string, action: () => Promise<void>): Promise<void> {
    return this.guard.observe(action, `UserPreferencesRepository.${operation}`)
  }
}
