import { parseUrl } from '@/platform/links/parse_url'

/** Returns the website with the terms that users accept when they sign up. Throws if the build defines no valid one. */
export function registrationWebsite(address: unknown = import.meta.env.TAVORA_WEBSITE_URL): URL {
  const url = typeof address === 'string' ? parseUrl(address) : null
  if (typeof address !== 'string' || !url) throw new Error('Invalid TAVORA_WEBSITE_URL.')
  const isOrigin = url.href === `${url.origin}/` && !/[?#@]/.test(address)
  if (url.protocol === 'https:' && isOrigin) return url
  throw new Error('TAVORA_WEBSITE_URL must be the public HTTPS website origin.')
}
