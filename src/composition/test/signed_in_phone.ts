import { AuthStateManager } from '@/application/account/auth_state_manager'
import { GenerateAndRegisterIdentityUseCase } from '@/application/keys/generate_and_register_identity_use_case'
import { composeApplication } from '@/composition/service_locator'
import { UserAccount } from '@/domain/account/user_account'
import type { Lookup } from '@/platform/service_locator/service_locator'
import type { RunningLocalServices } from '../../../local_services/start_local_services'
import { TestClient } from '../../../local_services/test_client'
import { memoryDevice } from './memory_device'

interface Person {
  readonly id: string
  readonly mobile: string
}

/**
 * Composes the application without screens, signs the person in at the local services and registers a key pair.
 * `location` and `WebSocket` have to be stubbed so that they lead to these services.
 */
export async function signedInPhone(running: RunningLocalServices, person: Person, device = memoryDevice()) {
  const services = await composeApplication(device.ground)
  await signIn(services.get, running, person)
  return { device, services }
}

/** Can also add a second account to a device. */
export async function signIn(get: Lookup, running: RunningLocalServices, { id, mobile }: Person) {
  const client = new TestClient(running)
  await client.verify(mobile)
  const account = new UserAccount(id, mobile)
  await get(AuthStateManager).login(account, client.accessToken, client.refreshToken)
  await get(GenerateAndRegisterIdentityUseCase).call(id)
}
