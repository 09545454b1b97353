/** The language in which the services shall answer. */
export abstract class AppLanguageProvider {
  abstract readonly languageCode: string
}
