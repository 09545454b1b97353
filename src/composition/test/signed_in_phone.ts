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
 * The application as a test uses it without screens: somebody has signed in at the local services and has a key pair.
 * `location` and `WebSocket` have to lead to these services.
 */
export async function signedInPhone(running: RunningLocalServices, person: Person, device = memoryDevice()) {
  const services = await composeApplication(device.ground)
  await signIn(services.get, running, person)
  return { device, services }
}

/** Also for a second account on the same device. */
export async function signIn(get: Lookup, running: RunningLocalServices, { id, mobile }: Person) {
  const client = new TestClient(running)
  await client.verify(mobile)
  const account = new UserAccount(id, mobile)
  await get(AuthStateManager).login(account, client.accessToken, client.refreshToken)
  await get(GenerateAndRegisterIdentityUseCase).call(id)
}
