import { BaseUrlConfigs } from '@/infrastructure/http/base_url_configs'

/**
 * Whether a request opens something as a page that was uploaded. Files and public pictures can stand on the application's
 * own origin, where such a page could read everything, keys included.
 */
export function opensUpload({ mode, url }: Pick<Request, 'mode' | 'url'>): boolean {
  if (mode !== 'navigate') return false
  const opened = new URL(url)
  const { fileServiceBaseAddress, imagesBaseAddress } = BaseUrlConfigs
  return [fileServiceBaseAddress, imagesBaseAddress].some((address) => {
    const { origin, pathname } = new URL(address)
    return opened.origin === origin && asHostsRead(opened.pathname).includes(asHostsRead(pathname))
  })
}

/** What was uploaded, as a page that belongs to nobody and runs nothing. */
export async function openUpload(request: Request): Promise<Response> {
  const response = await fetch(request)
  // The browser follows it, and asks again.
  if (response.type === 'opaqueredirect') return response
  const { status, statusText } = response
  const headers = new Headers(response.headers)
  headers.set('content-security-policy', 'sandbox')
  headers.set('x-content-type-options', 'nosniff')
  return new Response(response.body, { status, statusText, headers })
}

/** The same path can be written in several ways. */
function asHostsRead(path: string): string {
  try {
    return decodeURIComponent(path).replace(/\/+/g, '/').toLowerCase()
  } catch {
    return path
  }
}
