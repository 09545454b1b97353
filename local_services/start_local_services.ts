import { once } from 'node:events'
import { createServer, type RequestListener, type Server } from 'node:http'
import { LocalServices, type LocalServicesOptions } from './local_services.ts'

export interface RunningLocalServices {
  /** Such as http://127.0.0.1:41233 */
  readonly origin: string
  readonly services: LocalServices
  close(): Promise<void>
}

/**
 * Starts the local services on the given port, or on a free one. `otherwise` answers requests that are not for the
 * services. With `hasFileHost`, files are uploaded and downloaded at another origin.
 */
export async function startLocalServices({
  port = 0,
  otherwise,
  hasFileHost = false,
  ...options
}: LocalServicesOptions & {
  port?: number
  otherwise?: RequestListener
  hasFileHost?: boolean
} = {}): Promise<RunningLocalServices> {
  const fileHost = createServer((request, response) => services.listener(request, response))
  const fileOrigin = hasFileHost ? await listen(fileHost, 0) : undefined
  const services = new LocalServices({ fileOrigin, ...options })
  const server = createServer((request, response) => {
    if (otherwise && !services.handles(request)) otherwise(request, response)
    else services.listener(request, response)
  })
  server.on('upgrade', (request, socket, head) => services.upgrade(request, socket, head))
  return {
    origin: await listen(server, port),
    services,
    close: async () => {
      services.close()
      await Promise.all([server, fileHost].filter(({ listening }) => listening).map(end))
    },
  }
}

/** Returns the origin of the server. */
async function listen(server: Server, port: number): Promise<string> {
  server.listen(port, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  if (address === null || typeof address === 'string') throw new Error('The local services need a TCP port')
  return `http://127.0.0.1:${address.port}`
}

async function end(server: Server): Promise<void> {
  server.close()
  server.closeAllConnections()
  await once(server, 'close')
}
