import { NetworkAvailability } from '@/domain/device/network_availability'
import type { Connectivity } from '@/platform/connectivity/connectivity'

export class BrowserNetworkAvailability extends NetworkAvailability {
  constructor(private readonly connectivity: Connectivity) {
    super()
  }

  get isAvailable() {
    return this.connectivity.isOnline
  }

  get onConnectivityChanged() {
    return this.connectivity.changes$
  }
}
