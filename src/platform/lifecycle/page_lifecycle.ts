import { ManualLifecycle } from './manual_lifecycle'

export class PageLifecycle extends ManualLifecycle {
  constructor() {
    super()
    const update = () => this.setVisible(document.visibilityState === 'visible')
    update()
    document.addEventListener('visibilitychange', update)
    // A page that is left may come back from the browser's page cache, or never.
    addEventListener('pagehide', () => this.setVisible(false))
    addEventListener('pageshow', update)
  }
}
