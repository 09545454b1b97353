import type { Language } from '@/core/texts/translate'

export interface SettingsState {
  language: Language
  notificationsEnabled: boolean
  changingNotifications: boolean
}
