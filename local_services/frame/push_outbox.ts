/** A push message to one installation. The push service can read it, so it contains nothing that anybody wrote. */
export interface PushMessage {
  readonly pushIdentifier: string
  readonly data: Readonly<Record<string, string>>
}

/** All push messages of the services. Simulated phones in tests listen, and pass them on to their browsers. */
export class PushOutbox {
  readonly messages: PushMessage[] = []
  private readonly listeners = new Set<(message: PushMessage) => void>()

  add(message: PushMessage) {
    this.messages.push(message)
    for (const listener of this.listeners) listener(message)
  }

  /** Returns a function that removes the listener. */
  listen(listener: (message: PushMessage) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }
}
