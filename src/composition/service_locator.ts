import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { accountManagement } from './account_management'
import { accounts } from './accounts'
import { chatConnection } from './chat_connection'
import { chatSync } from './chat_sync'
import { chats } from './chats'
import { foundation } from './foundation'
import { help } from './help'
import { keys } from './keys'
import { media } from './media'
import { messageEncryption } from './message_encryption'
import { messageFiles } from './message_files'
import { messages } from './messages'
import { presence } from './presence'
import { privateChat } from './private_chat'
import { profile } from './profile'
import { receiving } from './receiving'
import { security } from './security'
import { sending } from './sending'
import { shell } from './shell'
import { signIn } from './sign_in'
import type { Subsystem } from './subsystem'

/** All subsystems, in the order in which they start. */
const subsystems: readonly Subsystem[] = [
  foundation,
  accounts,
  signIn,
  accountManagement,
  keys,
  messageEncryption,
  chatConnection,
  presence,
  media,
  messages,
  receiving,
  chats,
  sending,
  messageFiles,
  chatSync,
  profile,
  help,
  privateChat,
  security,
  shell,
]

/** Puts the application together on a device. An error ends the start. */
export async function composeApplication(device: Subsystem): Promise<ServiceLocator> {
  const services = new ServiceLocator()
  const all = [device, ...subsystems]
  for (const subsystem of all) subsystem.register(services)
  for (const subsystem of all) await subsystem.start?.(services.get)
  return services
}
