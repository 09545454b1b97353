import { parseUrl } from '@/platform/links/parse_url'

/**
 * Returns the contact for users who cannot sign in: a mail address or a website. Null if the build has no valid one.
 */
export function supportContact(address: unknown = import.meta.env.TAVORA_SUPPORT_CONTACT): string | null {
  const url = typeof address === 'string' ? parseUrl(address) : null
  if (typeof address !== 'string' || !url) return null
  const { protocol, host, pathname } = url
  return (protocol === 'mailto:' && pathname) || (protocol === 'https:' && host) ? address : null
}
