import { accountManagement } from '@/composition/account/account_management'
import { accounts } from '@/composition/account/accounts'
import { signIn } from '@/composition/account/sign_in'
import { foundation } from '@/composition/start/foundation'
import { shell } from '@/composition/start/shell'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { onceDone } from '@/platform/promises/once_done'
import { LaterSubsystems, type Subsystem, Subsystems } from './subsystem'

/** The subsystems that every start needs, even if nobody is signed in, in the order in which they start. */
const firstSubsystems: readonly Subsystem[] = [foundation, accounts, signIn, accountManagement, shell]

/** Composes the services of the first screen; `LaterSubsystems` loads the rest. Rejects if a subsystem cannot start. */
export async function composeFirstScreen(device: Subsystem): Promise<Subsystems> {
  const services = new Subsystems()
  const load = () => import('./later_subsystems')
  const later = {
    haveBegun: false,
    begin: onceDone(async () => {
      await services.begin((await load()).laterSubsystems)
      later.haveBegun = true
    }),
  }
  services.set(LaterSubsystems, later)
  const begun = services.begin([device, ...firstSubsystems])
  // Somebody is signed in: downloads the code of the later subsystems while the first ones wait for the storage.
  if (services.get(UserPreferencesRepository).lastUserId !== null) load().catch(() => {})
  await begun
  return services
}

/** Composes the whole application at once, even the services that otherwise load with the pages that need them. */
export async function composeApplication(device: Subsystem): Promise<Subsystems> {
  const services = await composeFirstScreen(device)
  await services.get(LaterSubsystems).begin()
  for (const prepare of services.firstUses) await prepare()
  return services
}
