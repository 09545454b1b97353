import { parseUrl } from './parse_url'

interface OpenedPage {
  readonly location: Pick<Location, 'href'>
  readonly history: Pick<History, 'state' | 'replaceState'>
}

/**
 * The address of the application's own scheme with which it was opened: `/?link=tavora://…`. It is there once, and
 * leaves the page's address at once, so that neither a reload nor the history repeats it.
 */
export class LaunchLink {
  private waiting: URL | null

  constructor(page: OpenedPage = window) {
    const address = new URL(page.location.href)
    const link = address.searchParams.get('link')
    this.waiting = link === null ? null : parseUrl(link)
    if (link === null) return
    address.searchParams.delete('link')
    page.history.replaceState(page.history.state, '', address)
  }

  /** What `read` makes of it. A link of which it makes nothing stays for somebody else. */
  take<T>(read: (link: URL) => T | null): T | null {
    const found = this.waiting && read(this.waiting)
    if (found !== null) this.waiting = null
    return found
  }
}
