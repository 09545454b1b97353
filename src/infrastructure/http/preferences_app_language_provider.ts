import { AppLanguageProvider } from '@/core/network/app_language_provider'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'

export class PreferencesAppLanguageProvider extends AppLanguageProvider {
  constructor(private readonly preferences: UserPreferencesRepository) {
    super()
  }

  get languageCode(): string {
    return this.preferences.locale
  }
}
