/** What goes to one installation. The messaging service in between reads it, so it says what has happened, not more. */
export interface PushMessage {
  readonly pushIdentifier: string
  readonly data: Readonly<Record<string, string>>
}

/** What the services have pushed. Phones in tests listen and hand it to their browsers. */
export class PushOutbox {
  readonly messages: PushMessage[] = []
  private readonly listeners = new Set<(message: PushMessage) => void>()

  add(message: PushMessage) {
    this.messages.push(message)
    for (const listener of this.listeners) listener(message)
  }

  /** Returns the way to stop. */
  listen(listener: (message: PushMessage) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }
}
