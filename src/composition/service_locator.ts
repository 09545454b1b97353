import { accountManagement } from '@/composition/account/account_management'
import { accounts } from '@/composition/account/accounts'
import { signIn } from '@/composition/account/sign_in'
import { foundation } from '@/composition/start/foundation'
import { shell } from '@/composition/start/shell'
import { onceDone } from '@/platform/promises/once_done'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { LaterSubsystems, type Subsystem } from './subsystem'

/** What the first screen needs, in the order in which it starts. */
const firstSubsystems: readonly Subsystem[] = [foundation, accounts, signIn, accountManagement, shell]

/** Puts together what the first screen needs; `LaterSubsystems` brings the rest. An error ends the start. */
export async function composeFirstScreen(device: Subsystem): Promise<ServiceLocator> {
  const services = new ServiceLocator()
  const begin = async (subsystems: readonly Subsystem[]) => {
    for (const subsystem of subsystems) subsystem.register(services)
    for (const subsystem of subsystems) await subsystem.start?.(services.get)
  }
  const later = onceDone(async () => begin((await import('./later_subsystems')).laterSubsystems))
  services.set(LaterSubsystems, { begin: later })
  await begin([device, ...firstSubsystems])
  return services
}

/** The whole application at once. */
export async function composeApplication(device: Subsystem): Promise<ServiceLocator> {
  const services = await composeFirstScreen(device)
  await services.get(LaterSubsystems).begin()
  return services
}
