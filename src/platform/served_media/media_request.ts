/** Requests below this path are answered by the page that has made the address. */
export const mediaPath = '/opened-media/'

/** What the service worker asks the page, with a port for the answer. */
export interface MediaRequest {
  readonly path: string
  readonly method: string
  readonly range: string | null
}

/** Comes first; then, each time that the port is asked for more, a piece of the body, and null at its end. */
export interface MediaAnswerHead {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly hasBody: boolean
}

export type MediaPiece = Uint8Array<ArrayBuffer> | null

/** With this message a page without a service worker asks the one that there is to take care of it. */
export const takeCare = 'take care of me'
