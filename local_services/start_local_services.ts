import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import { LocalServices, type LocalServicesOptions } from './local_services.ts'

export interface RunningLocalServices {
  /** Such as http://127.0.0.1:41233 */
  readonly origin: string
  readonly services: LocalServices
  close(): Promise<void>
}

/**
 * The local services on a port of their own; a free one is taken when none is given. `otherwise` answers what
 * is no service's business.
 */
export async function startLocalServices({
  port = 0,
  otherwise,
  ...options
}: LocalServicesOptions & {
  port?: number
  otherwise?: RequestListener
} = {}): Promise<RunningLocalServices> {
  const services = new LocalServices(options)
  const server = createServer((request, response) => {
    if (otherwise && !services.handles(request)) otherwise(request, response)
    else services.listener(request, response)
  })
  server.on('upgrade', (request, socket, head) => services.upgrade(request, socket, head))
  server.listen(port, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  if (address === null || typeof address === 'string') throw new Error('The local services need a TCP port')
  return {
    origin: `http://127.0.0.1:${address.port}`,
    services,
    close: async () => {
      services.close()
      server.close()
      server.closeAllConnections()
      await once(server, 'close')
    },
  }
}
