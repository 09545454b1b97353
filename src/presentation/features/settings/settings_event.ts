import type { Language } from '@/core/texts/translate'

export class ChangeLanguageEvent {
  constructor(readonly language: Language) {}
}

export class ChangeNotificationsEvent {
  constructor(readonly isEnabled: boolean) {}
}

export type SettingsEvent = ChangeLanguageEvent | ChangeNotificationsEvent
