import type { Language } from '@/core/texts/language'

export interface SettingsState {
  language: Language
  /** Off as well as long as the user has not decided whether the phone may show them. */
  notificationsEnabled: boolean
  /** They are wanted, but the phone does not show them: only its own settings can change that. */
  notificationsRefused: boolean
  changingNotifications: boolean
}
