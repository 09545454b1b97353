import { deletedAccounts } from '@/composition/account/deleted_accounts'
import { security } from '@/composition/account/security'
import { chatSync } from '@/composition/chat/chat_sync'
import { chats } from '@/composition/chat/chats'
import { messageEncryption } from '@/composition/chat/message_encryption'
import { messageFiles } from '@/composition/chat/message_files'
import { messages } from '@/composition/chat/messages'
import { privateChat } from '@/composition/chat/private_chat'
import { receiving } from '@/composition/chat/receiving'
import { sending } from '@/composition/chat/sending'
import { updates } from '@/composition/device/updates'
import { explore } from '@/composition/explore/explore'
import { guidance } from '@/composition/guidance/guidance'
import { help } from '@/composition/help/help'
import { keys } from '@/composition/keys/keys'
import { media } from '@/composition/media/media'
import { arrival } from '@/composition/notifications/arrival'
import { notifications } from '@/composition/notifications/notifications'
import { push } from '@/composition/notifications/push'
import { payments } from '@/composition/payments/payments'
import { presence } from '@/composition/presence/presence'
import { profile } from '@/composition/profile/profile'
import { chatConnection } from '@/composition/socket/chat_connection'
import { sportsProfile } from '@/composition/sports_profile/sports_profile'
import { wallet } from '@/composition/wallet/wallet'
import { coaching } from '@/composition/workout/coaching'
import { dashboards } from '@/composition/workout/dashboards'
import { training } from '@/composition/workout/training'
import { workspace } from '@/composition/workspace/workspace'
import { home } from './start/home'
import type { Subsystem } from './subsystem'

/** The subsystems that the sign-in does not need, in the order in which they start. `LaterSubsystems` says when. */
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
  deletedAccounts,
  workspace,
  sportsProfile,
  payments,
  wallet,
  training,
  dashboards,
  coaching,
  notifications,
  push,
  arrival,
  explore,
  guidance,
  updates,
  home,
]
