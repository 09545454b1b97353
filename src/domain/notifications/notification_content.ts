import { anyText, type JsonRecord, orNull, record, text } from '@/core/json/json_reader'

/** What a notification says. */
export interface NotificationDisplay {
  readonly title: string
  readonly body: string
}

/** The text table in the user's language. `getByName` returns the key itself if the table has no text for it. */
export interface NotificationTexts {
  readonly language: string
  getByName(key: string): string
}

/** Events of schema version 1 whose texts are in the text table. */
const legacyEvents = new Map([
  ['CollaborationRequested', 'collaboration_requested'],
  ['CollaborationApproved', 'collaboration_approved'],
  ['CollaborationRejected', 'collaboration_rejected'],
  ['ProgramAssigned', 'program_assigned'],
])

const textKey = /^[a-z][a-z0-9_]*(\.[a-z0-9_]+)+$/

const languages: readonly string[] = ['fa', 'en']

/** Returns the language of a code, as "en" for "EN_us", or Persian if the code is empty. */
const languageOf = (code: string): string =>
  code.trim().toLowerCase().replaceAll('_', '-').split('-', 1)[0] || 'fa'

const membersOf = (value: unknown): [string, unknown][] => Object.entries(orNull(record)(value) ?? {})

function readTranslations(value: unknown): Map<string, NotificationDisplay> {
  const translations = new Map<string, NotificationDisplay>()
  for (const [code, member] of membersOf(value)) {
    const { title, body } = orNull(record)(member) ?? {}
    const language = languageOf(code)
    if (
      languages.includes(language) &&
      typeof title === 'string' &&
      typeof body === 'string' &&
      title &&
      body
    )
      translations.set(language, { title, body })
  }
  return translations
}

function readArguments(value: unknown): Map<string, string> {
  const texts = membersOf(value).filter((member): member is [string, string] => typeof member[1] === 'string')
  return new Map(texts)
}

interface Content extends NotificationDisplay {
  readonly arguments: ReadonlyMap<string, string>
  readonly translations: ReadonlyMap<string, NotificationDisplay>
  readonly defaultLanguage: string
  /** Whether title and body are keys of the text table. */
  readonly usesKeys: boolean
}

/** The texts of a notification. They either come with it, or are in the text table. */
export class NotificationContent {
  private constructor(private readonly content: Content) {}

  /** A general text for chat messages, whose own words are never part of a notification. */
  static readonly chat = new NotificationContent({
    title: 'notifications.chat_title',
    body: 'notifications.chat_body',
    arguments: new Map(),
    translations: new Map(),
    defaultLanguage: 'fa',
    usesKeys: true,
  })

  static fromMap(
    map: JsonRecord,
    { eventType, schemaV1 }: { eventType?: string; schemaV1: boolean },
  ): NotificationContent {
    const title = orNull(anyText)(map.title) ?? ''
    const body = orNull(anyText)(map.body) ?? ''
    const translations = readTranslations(map.translations)
    const stem = schemaV1 && eventType && legacyEvents.get(eventType)
    if (stem && translations.size === 0) {
      return new NotificationContent({
        ...NotificationContent.chat.content,
        title: `notifications.${stem}.title`,
        body: `notifications.${stem}.body`,
        arguments: readArguments(map.arguments),
      })
    }
    if (schemaV1 && eventType === 'AdministrativeMessage') {
      return new NotificationContent({
        ...NotificationContent.chat.content,
        title: '',
        body,
        usesKeys: false,
      })
    }
    const { contentMode } = map
    return new NotificationContent({
      title,
      body,
      arguments: readArguments(map.arguments),
      translations,
      defaultLanguage: languageOf(orNull(text)(map.defaultLanguage) ?? ''),
      usesKeys:
        contentMode === 'key' || (contentMode !== 'legacy' && textKey.test(title) && textKey.test(body)),
    })
  }

  /**
   * Returns the texts, if possible in the user's language. `language` is left out if the language of the texts is
   * unknown.
   */
  resolve(texts: NotificationTexts): NotificationDisplay & { readonly language?: string } {
    const { title, body, translations, defaultLanguage, usesKeys } = this.content
    const known = [texts.language, defaultLanguage, ...translations.keys()]
    for (const language of known) {
      const translated = translations.get(language)
      if (translated)
        return { title: this.fill(translated.title), body: this.fill(translated.body), language }
    }

    const textOf = (value: string, fallback: string) => {
      if (!usesKeys) return value ? this.fill(value) : texts.getByName(fallback)
      const found = texts.getByName(value)
      return this.fill(found && found !== value ? found : texts.getByName(fallback))
    }
    return {
      title: textOf(title, 'notifications.system_title'),
      body: textOf(body, 'notifications.system_body'),
      ...(usesKeys && { language: texts.language }),
    }
  }

  private fill(template: string): string {
    let filled = template
    // A function, because in a replacement text "$&" would have a special meaning.
    for (const [name, value] of this.content.arguments) filled = filled.replaceAll(`{${name}}`, () => value)
    return filled
  }
}
