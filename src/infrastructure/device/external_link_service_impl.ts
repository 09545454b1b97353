import { ExternalLinkService, type OpenLinkOptions } from '@/application/device/external_link_service'
import { type LinkLauncher, linkLauncher } from '@/platform/links/link_launcher'

/** URL schemes that other apps on the phone open: mail, calls and the app store. */
const foreignSchemes = ['mailto:', 'tel:', 'bazaar:']

/**
 * Opens addresses that come from servers and other users, but only those that cannot run code in the application.
 * Payment pages open in the same window. By the time their address is known, the browser may refuse to open a new one,
 * and the way back from the payment must not lead to a second window of the application.
 */
export class ExternalLinkServiceImpl extends ExternalLinkService {
  constructor(
    private readonly use: 'links' | 'payments' = 'links',
    private readonly launcher: LinkLauncher = linkLauncher,
  ) {
    super()
  }

  async open(address: string, { canOpen = () => true }: OpenLinkOptions = {}): Promise<boolean> {
    const url = parse(address)
    if (!url) return false
    const isPage = (url.protocol === 'https:' || url.protocol === 'http:') && url.host !== ''
    if (!isPage && (this.use === 'payments' || !foreignSchemes.includes(url.protocol))) return false
    if (!canOpen()) return false
    if (isPage && this.use === 'links') return this.launcher.openWindow(url.href)
    this.launcher.leaveTo(url.href)
    return true
  }
}

function parse(address: string): URL | null {
  try {
    return new URL(address)
  } catch {
    return null
  }
}
