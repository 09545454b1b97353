import { ManualConnectivity } from './manual_connectivity'

export class BrowserConnectivity extends ManualConnectivity {
  constructor() {
    super()
    this.setOnline(navigator.onLine)
    addEventListener('online', () => this.setOnline(true))
    addEventListener('offline', () => this.setOnline(false))
  }
}
