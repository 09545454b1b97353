import { parseUrl } from '@/platform/links/parse_url'

/** Where users turn who cannot sign in any more: an address for mail or a website. Null when the build has none. */
export function supportContact(address: unknown = import.meta.env.TAVORA_SUPPORT_CONTACT): string | null {
  const url = typeof address === 'string' ? parseUrl(address) : null
  if (typeof address !== 'string' || !url) return null
  const { protocol, host, pathname } = url
  return (protocol === 'mailto:' && pathname) || (protocol === 'https:' && host) ? address : null
}
