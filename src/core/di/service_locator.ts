import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { accountManagement } from './account_management'
import { accounts } from './accounts'
import { foundation } from './foundation'
import { keys } from './keys'
import { profile } from './profile'
import { security } from './security'
import { shell } from './shell'
import { signIn } from './sign_in'
import { type Subsystem, stages } from './subsystem'

/** All subsystems, in the order in which each stage runs them. */
const subsystems: readonly Subsystem[] = [
  foundation,
  accounts,
  signIn,
  accountManagement,
  keys,
  profile,
  security,
  shell,
]

/**
 * Puts the application together on a device. A stage sees everything that earlier stages registered; what
 * subsystems wait for within a stage, they wait for side by side. An error ends the start.
 */
export async function composeApplication(device: Subsystem): Promise<ServiceLocator> {
  const services = new ServiceLocator()
  for (const stage of stages) {
    await device[stage]?.(services)
    await Promise.all(subsystems.map((subsystem) => subsystem[stage]?.(services)))
  }
  return services
}
