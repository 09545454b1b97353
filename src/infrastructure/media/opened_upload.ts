import { BaseUrlConfigs } from '@/infrastructure/http/base_url_configs'

/**
 * Whether a request opens an uploaded file as a page. Files and public images can be on the application's own origin,
 * where the scripts of such a page could read everything, including keys.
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

/** Answers with the uploaded file as a sandboxed page: it has no origin and runs no scripts. */
export async function openUpload(request: Request): Promise<Response> {
  const response = await fetch(request)
  // The browser follows the redirect with a new request.
  if (response.type === 'opaqueredirect') return response
  const { status, statusText } = response
  const headers = new Headers(response.headers)
  headers.set('content-security-policy', 'sandbox')
  headers.set('x-content-type-options', 'nosniff')
  return new Response(response.body, { status, statusText, headers })
}

/** Normalizes a path, because servers accept the same path in several spellings. */
function asHostsRead(path: string): string {
  try {
    return decodeURIComponent(path).replace(/\/+/g, '/').toLowerCase()
  } catch {
    return path
  }
}
