import { join } from 'node:path'
import type { Plugin, PreviewServer, ViteDevServer } from 'vite'
import { LocalServices } from './local_services.ts'

/** Mounts the local services on the server of `vite` and `vite preview`, and stores their state between runs. */
export function localServices(): Plugin {
  return {
    name: 'local-services',
    // Tests start local services of their own.
    apply: (_config, { command, mode }) => command === 'serve' && mode !== 'test',
    configureServer: (server) => mount(server),
    configurePreviewServer: (server) => mount(server, server.config.build.outDir),
  }
}

function mount({ config, httpServer, middlewares }: ViteDevServer | PreviewServer, clientFolder?: string) {
  let services: LocalServices | undefined
  httpServer?.once('listening', () => {
    const address = httpServer.address()
    const port = typeof address === 'object' ? address?.port : undefined
    // Browsers store the client's data separately for each port, so the state of the services is separate, too.
    const stateFolder = join(config.root, '.local_services', String(port))
    services = new LocalServices({ stateFolder, clientFolder, print: (line) => config.logger.info(line) })
  })
  httpServer?.on('upgrade', (request, socket, head) => services?.upgrade(request, socket, head))
  httpServer?.once('close', () => services?.close())
  middlewares.use((request, response, next) => {
    if (services?.handles(request)) services.listener(request, response)
    else next()
  })
}
