import { type MediaAnswerHead, type MediaPiece, type MediaRequest, mediaPath } from './media_request'

type Page = Pick<MessagePort, 'postMessage'>

/** Whether the request is for content that only the page can deliver. */
export function isForPage({ url }: Request, origin: string): boolean {
  return url.startsWith(origin + mediaPath)
}

/**
 * The service worker's part: passes a request on to the page, and returns the page's answer. Keeps no state, because
 * the browser may end a service worker at any time.
 */
export async function askPage({ url, method, headers }: Request, page: Page | undefined): Promise<Response> {
  if (!page) return new Response(null, { status: 404 })
  const { port1: port, port2 } = new MessageChannel()
  const receive = <T>() =>
    new Promise<T>((resolve) => {
      port.onmessage = ({ data }: MessageEvent<T>) => resolve(data)
    })
  const request: MediaRequest = { path: new URL(url).pathname, method, range: headers.get('range') }
  const answer = receive<MediaAnswerHead>()
  page.postMessage(request, [port2])
  const { hasBody, ...head } = await answer

  // Requests the pieces one by one, so that the page decrypts no more than the player wants.
  const body = new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        const piece = receive<MediaPiece | Error>()
        port.postMessage('more')
        const data = await piece
        if (data instanceof Uint8Array) return controller.enqueue(data)
        port.close()
        if (data) controller.error(data)
        else controller.close()
      },
      cancel() {
        port.postMessage('enough')
        port.close()
      },
    },
    { highWaterMark: 0 },
  )
  return new Response(hasBody ? body : null, head)
}
