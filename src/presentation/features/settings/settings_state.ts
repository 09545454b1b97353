import type { TextKey } from '@/core/texts/text_table'
import type { Language } from '@/core/texts/translate'

export interface SettingsState {
  language: Language
  notificationsEnabled: boolean
  changingNotifications: boolean
  errorKey: TextKey | null
}
