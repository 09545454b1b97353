import { afterEach, beforeEach, vi } from 'vitest'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'

/** For a whole file: each of its tests has local services of its own, where the application looks for them. */
export function runningServices(): RunningLocalServices {
  let running: RunningLocalServices

  beforeEach(async () => {
    running = await startLocalServices()
    vi.stubGlobal('location', { origin: running.origin })
  })

  afterEach(async () => {
    vi.unstubAllGlobals()
    await running.close()
  })

  return {
    get origin() {
      return running.origin
    },
    get services() {
      return running.services
    },
    close: () => running.close(),
  }
}
