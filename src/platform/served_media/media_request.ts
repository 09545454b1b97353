/** Requests for URLs below this path are answered by the page that has created the URL. */
export const mediaPath = '/opened-media/'

/** The message with which the service worker passes a request on to the page, with a port for the answer. */
export interface MediaRequest {
  readonly path: string
  readonly method: string
  readonly range: string | null
}

/**
 * The page's first message on the port of the `MediaRequest`. After that, the page answers each "more" with a piece of
 * the body, and with null at its end.
 */
export interface MediaAnswerHead {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly hasBody: boolean
}

export type MediaPiece = Uint8Array<ArrayBuffer> | null

/** The message with which a page that no service worker controls asks the active one to take control of it. */
export const takeCare = 'take care of me'
