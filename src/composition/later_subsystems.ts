import '@/core/texts/later_texts'
import { chatConnection } from './chat_connection'
import { chatSync } from './chat_sync'
import { chats } from './chats'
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
import type { Subsystem } from './subsystem'

/** What works for signed-in accounts, in the order in which it starts. Its code comes behind the first screen. */
export const laterSubsystems: readonly Subsystem[] = [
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
]
