import { ExternalLinkService, type OpenLinkOptions } from '@/application/device/external_link_service'
import { type LinkLauncher, linkLauncher } from '@/platform/links/link_launcher'

/** Schemes that other programs of the phone open: mail, calls and the application store. */
const foreignSchemes = ['mailto:', 'tel:', 'bazaar:']

/**
 * Addresses come from servers and other users: only those that cannot run anything here are followed. Payment
 * pages take this window, since the browser may refuse another one by the time their address is known, and
 * since the way back must not meet a second window of the application.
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
