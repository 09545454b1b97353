import type { Preferences } from '@/platform/preferences/preferences'
import type { Language } from './language'

/** What the application speaks until somebody chooses otherwise. */
export const readLanguage = (preferences: Pick<Preferences, 'getString'>): Language =>
  preferences.getString('locale') === 'en' ? 'en' : 'fa'
