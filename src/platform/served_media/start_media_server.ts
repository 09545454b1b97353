import {
  type MediaAnswerHead,
  type MediaPiece,
  type MediaRequest,
  mediaPath,
  takeCare,
} from './media_request'
import { type MediaAnswer, MediaServer } from './media_server'

const patience = 3000

/** Starts a server that players reach through the service worker. */
export function startMediaServer(serviceWorker: ServiceWorkerContainer): MediaServer {
  const server = new MediaServer(() => isControlled(serviceWorker))
  serviceWorker.addEventListener(
    'message',
    ({ data, ports: [port] }: MessageEvent<Partial<MediaRequest>>) => {
      // The page also receives other messages from the service worker.
      if (port && isMediaRequest(data)) void answer(server, data, port)
    },
  )
  return server
}

/**
 * Returns whether a service worker handles the requests of this page. After a forced reload none does, so this asks the
 * active one to take control. Right after the installation, no service worker is active yet.
 */
async function isControlled(serviceWorker: ServiceWorkerContainer): Promise<boolean> {
  if (serviceWorker.controller) return true
  const active = (await serviceWorker.getRegistration())?.active
  if (!active) return false
  return new Promise((resolve) => {
    setTimeout(() => resolve(false), patience)
    serviceWorker.addEventListener('controllerchange', () => resolve(true), { once: true })
    active.postMessage(takeCare)
  })
}

function isMediaRequest(data: Partial<MediaRequest>): data is MediaRequest {
  return typeof data.path === 'string' && data.path.startsWith(mediaPath)
}

async function answer(server: MediaServer, request: MediaRequest, port: MessagePort): Promise<void> {
  const { body, ...head } = await server
    .answer(request)
    .catch((): MediaAnswer => ({ status: 500, headers: {} }))
  const pieces = body?.[Symbol.asyncIterator]()
  port.onmessage = async ({ data: wanted }: MessageEvent<'more' | 'enough'>) => {
    if (wanted === 'enough') {
      port.close()
      await pieces?.return?.()
      return
    }
    try {
      const next = await pieces?.next()
      const piece: MediaPiece = next?.done === false ? next.value : null
      port.postMessage(piece, piece ? [piece.buffer] : [])
    } catch (error) {
      port.postMessage(error)
    }
  }
  port.postMessage({ ...head, hasBody: pieces !== undefined } satisfies MediaAnswerHead)
}
