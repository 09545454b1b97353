import type { Plugin } from 'vite'
import { importTypeScript } from '../import_typescript.js'

/** Where the library for push messages registers a browser. */
const messagingHosts = [
  'https://firebaseinstallations.googleapis.com',
  'https://fcmregistrations.googleapis.com',
]

const pathsWillDo = "A path on the application's own origin will do as well, such as /chat/api/."

/** Adds the content security policy to the built page: what it may run, and which hosts it may connect to. */
export function contentSecurityPolicy(): Plugin {
  let services: string[] = []
  let fileHosts: string[] = []
  let messaging: string[] = []
  return {
    name: 'content-security-policy',
    apply: 'build',
    async configResolved({ env }) {
      // The application would refuse wrong addresses, too, but only when it sends its first request.
      const { checkBaseUrls } = await importTypeScript('src/infrastructure/http/base_url_configs.ts')
      try {
        checkBaseUrls(env, 'https://localhost')
      } catch (error) {
        throw new Error(`${error instanceof Error ? error.message : error} ${pathsWillDo}`)
      }
      const addresses = Object.entries(env).filter(([name]) => name.endsWith('_BASE_URL'))
      services = foreignOrigins(addresses.map(([, address]) => address))
      fileHosts = (env.TAVORA_FILE_HOSTS ?? '').split(' ').filter((host: string) => host !== '')
      const wrong = fileHosts.find((host) => !/^https?:\/\/[\w.*:-]+$/.test(host))
      if (wrong) throw new Error(`TAVORA_FILE_HOSTS: ${wrong} is no origin, such as https://files.example`)
      messaging = env.TAVORA_PUSH_PROJECT_ID ? messagingHosts : []
    },
    transformIndexHtml(html) {
      // Browsers look for the encoding in the first kilobyte only, so it stays in front.
      const encoding = '<meta charset="utf-8">'
      if (!html.includes(encoding)) throw new Error(`A page of the build lacks ${encoding}`)
      const meta = `<meta http-equiv="Content-Security-Policy" content="${policy(services, [...fileHosts, ...messaging])}">`
      return html.replace(encoding, `${encoding}\n    ${meta}`)
    },
  }
}

/** Returns the origins of services with absolute URLs. All others share the application's own origin. */
function foreignOrigins(addresses: string[]): string[] {
  return [
    ...new Set(
      addresses.filter((address) => !address.startsWith('/')).map((address) => new URL(address).origin),
    ),
  ]
}

function policy(services: string[], others: string[]): string {
  const allowed = {
    'default-src': ["'self'"],
    // The database and the key derivation, for example, are WebAssembly.
    'script-src': ["'self'", "'wasm-unsafe-eval'"],
    // Browsers without an encoder for voice messages get one that starts its worker from a blob.
    'worker-src': ["'self'", 'blob:'],
    // The view library writes style elements.
    'style-src': ["'self'", "'unsafe-inline'"],
    'connect-src': ["'self'", ...services, ...others],
    'img-src': ["'self'", 'blob:', 'data:', ...services],
    'media-src': ["'self'", 'blob:'],
    'font-src': ["'self'", 'data:'],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'form-action': ["'none'"],
  }
  return Object.entries(allowed)
    .map(([subject, sources]) => [subject, ...sources].join(' '))
    .join('; ')
}
