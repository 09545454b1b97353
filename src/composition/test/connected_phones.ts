import { afterEach, beforeEach, expect, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { EventGateService } from '@/application/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { composeApplication } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { AccountContext } from '@/core/context/account_context'
import type { Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import { coach } from '../../../local_services/people/first_people'
import { memoryDevice } from './memory_device'
import { runningServices } from './running_services'
import { signedInPhone, signIn } from './signed_in_phone'

export interface ConnectedPhone {
  readonly device: ReturnType<typeof memoryDevice>
  readonly get: Lookup
}

/**
 * Starts local services for each test of the file, and provides phones without screens that are connected to them. The
 * time passes as usual, and tests can advance it.
 */
export function connectedPhones() {
  const running = runningServices()
  let inUse: ServiceLocator[]

  beforeEach(() => {
    inUse = []
    vi.stubGlobal('WebSocket', NodeWebSocket)
    vi.useFakeTimers({
      shouldAdvanceTime: true,
      toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'],
    })
  })

  afterEach(() => {
    for (const services of inUse) switchOff(services)
    vi.useRealTimers()
  })

  const start = (services: ServiceLocator) => {
    inUse.push(services)
    services.get(StartupTasks).runAfterFirstFrame()
    return services
  }

  return {
    get services() {
      return running.services
    },

    /** Returns a new phone on which the person is signed in, connected and synchronised. */
    async take(person = coach): Promise<ConnectedPhone> {
      const { device, services } = await signedInPhone(running, person, memoryDevice())
      start(services)
      await isOpen(services.get, person.id)
      return { device, get: services.get }
    },

    /** Adds another account to the phone. */
    async signIn({ get }: ConnectedPhone, person: typeof coach): Promise<void> {
      await signIn(get, running, person)
      await isOpen(get, person.id)
    },

    /** Disconnects the application on this phone, whatever it is doing, and starts it again from what is stored. */
    async restart({ device, get }: ConnectedPhone): Promise<ConnectedPhone> {
      switchOff({ get })
      const services = await composeApplication(device.ground)
      return { device, get: start(services).get }
    },
  }
}

/** Returns the state of an account's event gate: `open` once the account is connected and has caught up. */
export const gateOf = ({ get }: Pick<ConnectedPhone, 'get'>, accountId = coach.id) =>
  AccountContext.run(accountId, () => get(EventGateService).getState())

const isOpen = (get: Lookup, accountId: string) => expect.poll(() => gateOf({ get }, accountId)).toBe('open')

function switchOff({ get }: Pick<ServiceLocator, 'get'>): void {
  for (const { userId } of get(AuthStateManager).accounts) get(SocketAuthCoordinator).retireAccount(userId)
}
