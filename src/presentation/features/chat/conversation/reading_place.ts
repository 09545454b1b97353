/** Where somebody stands in a conversation. Other messages may come and go: the place stays at its message. */
export interface ReadingPlace {
  /** The last message in sight. */
  readonly localId: number
  /** How much of it is hidden below the view, in pixels. */
  readonly hidden: number
}
