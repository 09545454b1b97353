import type { Language } from '@/core/texts/language'

export interface SettingsState {
  language: Language
  /** Also false until the user has decided whether the application may show notifications. */
  notificationsEnabled: boolean
  /** Whether notifications are switched on here, but not permitted. Only the settings of the phone can change that. */
  notificationsRefused: boolean
  changingNotifications: boolean
}
