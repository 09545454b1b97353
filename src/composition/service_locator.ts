import { accountManagement } from '@/composition/account/account_management'
import { accounts } from '@/composition/account/accounts'
import { signIn } from '@/composition/account/sign_in'
import { foundation } from '@/composition/start/foundation'
import { shell } from '@/composition/start/shell'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { onceDone } from '@/platform/promises/once_done'
import { LaterSubsystems, type Subsystem, Subsystems } from './subsystem'

/** What every start needs, whoever is signed in, in the order in which it starts. */
const firstSubsystems: readonly Subsystem[] = [foundation, accounts, signIn, accountManagement, shell]

/** Puts together what every start needs; `LaterSubsystems` brings the rest. An error ends the start. */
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
  // Somebody is signed in: what they need is made while the storages answer.
  if (services.get(UserPreferencesRepository).lastUserId !== null) load().catch(() => {})
  await begun
  return services
}

/** The whole application at once, with what otherwise comes with the first page that needs it. */
export async function composeApplication(device: Subsystem): Promise<Subsystems> {
  const services = await composeFirstScreen(device)
  await services.get(LaterSubsystems).begin()
  for (const prepare of services.firstUses) await prepare()
  return services
}
