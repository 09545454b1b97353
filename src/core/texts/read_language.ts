import type { Preferences } from '@/platform/preferences/preferences'
import type { Language } from './language'

/** Returns the language that the user has chosen; Persian by default. */
export const readLanguage = (preferences: Pick<Preferences, 'getString'>): Language =>
  preferences.getString('locale') === 'en' ? 'en' : 'fa'
