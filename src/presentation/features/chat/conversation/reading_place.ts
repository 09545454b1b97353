/** Where the user is reading in a conversation. The place stays at its message when others come or go. */
export interface ReadingPlace {
  /** The last message in sight. */
  readonly localId: number
  /** How much of it is hidden below the view, in pixels. */
  readonly hidden: number
}
