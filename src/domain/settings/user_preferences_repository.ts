import type { Observable } from 'rxjs'
import type { Language } from '@/core/texts/language'
import type { ThemeMode } from '@/core/theme/theme_mode'

/**
 * Preferences of this device. The current values can be read synchronously; the streams emit only values that are set
 * later.
 */
export abstract class UserPreferencesRepository {
  abstract readonly themeMode: ThemeMode
  abstract readonly themeModeStream: Observable<ThemeMode>
  abstract setThemeMode(mode: ThemeMode): Promise<void>

  abstract readonly locale: Language
  abstract readonly localeStream: Observable<Language>
  abstract setLocale(locale: Language): Promise<void>

  abstract readonly notificationsEnabled: boolean
  abstract readonly notificationsEnabledStream: Observable<boolean>
  abstract setNotificationsEnabled(enabled: boolean): Promise<void>

  abstract readonly lastUserId: string | null
  abstract setLastUserId(userId: string | null): Promise<void>

  /** Accounts whose sign-out has begun. If it is interrupted, the next start must not sign them in again. */
  abstract readonly pendingAccountLogouts: ReadonlySet<string>
  abstract setAccountLogoutPending(userId: string, pending: boolean): Promise<void>
}
