import { afterEach, beforeEach, vi } from 'vitest'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'

/** Starts local services for each test of the file, at the origin that the application uses. */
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
