/** The language in which the services should answer. */
export abstract class AppLanguageProvider {
  abstract readonly languageCode: string
}
