/** What brings push messages to this installation. */
export abstract class PushPlatform {
  /** False where the build names no messaging project, or the browser knows no push messages. */
  abstract readonly isAvailable: boolean
  /** The identifier under which push messages come from now on. Needs the user's permission. */
  abstract register(): Promise<string>
  /** From now on none arrive, whoever still sends them. Works without a network. */
  abstract unregister(): Promise<void>
}
