import { parseUrl } from '@/platform/links/parse_url'

type Scheme = 'https' | 'wss'

const loopbackHosts = ['localhost', '127.0.0.1', '[::1]']

export const ReleaseEndpoints = {
  /** Throws if an address is missing (an empty text) or not acceptable. */
  validate(key: string, address: string, scheme: Scheme): void {
    if (isAcceptable(address, scheme)) return
    throw new Error(
      `${key} must be an absolute ${scheme} URL without credentials, query or fragment; HTTP base URLs must end in /.`,
    )
  },
}

function isAcceptable(address: string, scheme: Scheme): boolean {
  const url = parseUrl(address)
  if (!url || /[?#]/.test(address)) return false
  const { protocol, hostname, username, password } = url
  const plain = scheme === 'wss' ? 'ws:' : 'http:'
  // The local services run without a certificate; nobody can listen in on a loopback connection.
  const isSafe = protocol === `${scheme}:` || (protocol === plain && loopbackHosts.includes(hostname))
  return isSafe && !username && !password && (scheme === 'wss' || address.endsWith('/'))
}
