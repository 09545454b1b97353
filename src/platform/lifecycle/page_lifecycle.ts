import { ManualLifecycle } from './manual_lifecycle'

export class PageLifecycle extends ManualLifecycle {
  constructor() {
    super()
    const update = () => this.setVisible(document.visibilityState === 'visible')
    update()
    document.addEventListener('visibilitychange', update)
    // A page that the user leaves may come back from the browser's back/forward cache, or never.
    addEventListener('pagehide', () => this.setVisible(false))
    addEventListener('pageshow', update)
  }
}
