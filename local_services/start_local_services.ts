import { once } from 'node:events'
import { createServer } from 'node:http'
import { LocalServices, type LocalServicesOptions } from './local_services.ts'

export interface RunningLocalServices {
  /** Such as http://127.0.0.1:41233 */
  readonly origin: string
  readonly services: LocalServices
  close(): Promise<void>
}

/** The local services on a port of their own; a free one is taken when none is given. */
export async function startLocalServices({
  port = 0,
  ...options
}: LocalServicesOptions & { port?: number } = {}): Promise<RunningLocalServices> {
  const services = new LocalServices(options)
  const server = createServer(services.listener)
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
