/** Subscribes this installation to push messages. */
export abstract class PushPlatform {
  /** False if the build has no messaging project, or if the browser does not support push messages. */
  abstract readonly isAvailable: boolean
  /** Subscribes, and returns the identifier to which push messages are sent. Needs the user's permission. */
  abstract register(): Promise<string>
  /** Ends the subscription, so that no push messages arrive, even if they are still sent. Works without a network. */
  abstract unregister(): Promise<void>
}
