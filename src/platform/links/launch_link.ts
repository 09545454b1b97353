import { parseUrl } from './parse_url'

interface OpenedPage {
  readonly location: Pick<Location, 'href'>
  readonly history: Pick<History, 'state' | 'replaceState'>
}

/**
 * The deep link with which the application was opened: `/?link=tavora://…`. It can be taken once. It is removed from
 * the page's URL at once, so that neither a reload nor the history opens it again.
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

  /** Returns `read(link)`. If that is null, the link stays for other callers. Otherwise, nobody else gets it. */
  take<T>(read: (link: URL) => T | null): T | null {
    const found = this.waiting && read(this.waiting)
    if (found !== null) this.waiting = null
    return found
  }
}
