import type { Service } from './frame/service.ts'
import { accountDeletion } from './services/account_deletion.ts'
import { blocks } from './services/blocks.ts'
import { clientErrors } from './services/client_errors.ts'
import { conversations } from './services/conversations.ts'
import { deviceSessions } from './services/device_sessions.ts'
import { geography } from './services/geography.ts'
import { help } from './services/help.ts'
import { identities } from './services/identities.ts'
import { passwordRecovery } from './services/password_recovery.ts'
import { phoneChange } from './services/phone_change.ts'
import { presence } from './services/presence.ts'
import { profileInformation } from './services/profile_information.ts'
import { profiles } from './services/profiles.ts'
import { publicIdentities } from './services/public_identities.ts'
import { pushDevices } from './services/push_devices.ts'
import { releases } from './services/releases.ts'
import { signIn } from './services/sign_in.ts'
import { twoStepVerification } from './services/two_step_verification.ts'

/** Every service that runs. A new one is a file in `services/` and a line here. */
export const services: Service[] = [
  accountDeletion,
  blocks,
  clientErrors,
  conversations,
  deviceSessions,
  geography,
  help,
  identities,
  passwordRecovery,
  phoneChange,
  presence,
  profileInformation,
  profiles,
  publicIdentities,
  pushDevices,
  releases,
  signIn,
  twoStepVerification,
]
