/** Every address that a build must define, in the order in which they are checked. */
const keys = [
  'TAVORA_NOTIFICATION_BASE_URL',
  'TAVORA_SECURITY_BASE_URL',
  'TAVORA_WEBSOCKET_BASE_URL',
  'TAVORA_FILE_BASE_URL',
  'TAVORA_CHAT_BASE_URL',
  'TAVORA_WORKSPACE_BASE_URL',
  'TAVORA_WALLET_BASE_URL',
  'TAVORA_SEARCH_BASE_URL',
  'TAVORA_IMAGES_BASE_URL',
  'TAVORA_PLATFORM_BASE_URL',
  'TAVORA_FITNESS_BASE_URL',
  'TAVORA_SPORTS_AGGREGATE_BASE_URL',
] as const

export type EndpointKey = (typeof keys)[number]

const loopbackHosts = ['localhost', '127.0.0.1', '[::1]']

export const ReleaseEndpoints = {
  /** Throws for the first address that would not do; `addressOf` gives an empty text for a missing one. */
  validate(addressOf: (key: EndpointKey) => string): void {
    for (const key of keys) {
      const scheme = key === 'TAVORA_WEBSOCKET_BASE_URL' ? 'wss' : 'https'
      if (isAcceptable(addressOf(key), scheme)) continue
      throw new Error(
        `${key} must be an absolute ${scheme} URL without credentials, query or fragment; HTTP base URLs must end in /.`,
      )
    }
  },
}

function isAcceptable(address: string, scheme: 'https' | 'wss'): boolean {
  if (!URL.canParse(address) || /[?#]/.test(address)) return false
  const { protocol, hostname, username, password } = new URL(address)
  const plain = scheme === 'wss' ? 'ws:' : 'http:'
  // The local services run without a certificate; nobody can listen in on a loopback connection.
  const isSafe = protocol === `${scheme}:` || (protocol === plain && loopbackHosts.includes(hostname))
  return isSafe && !username && !password && (scheme === 'wss' || address.endsWith('/'))
}
