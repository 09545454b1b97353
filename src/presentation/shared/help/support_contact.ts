/** Where users turn who cannot sign in any more: an address for mail or a website. Null when the build has none. */
export function supportContact(address: unknown = import.meta.env.TAVORA_SUPPORT_CONTACT): string | null {
  if (typeof address !== 'string' || !URL.canParse(address)) return null
  const { protocol, host, pathname } = new URL(address)
  return (protocol === 'mailto:' && pathname) || (protocol === 'https:' && host) ? address : null
}
