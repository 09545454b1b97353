import type { ReactNode } from 'react'
import { createBlockedUsersCubit } from '@/composition/profile/profile_holders'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PrivateMessagePage } from '@/presentation/features/chat/pages/private_message_page'
import { createComposerCubit, createPrivateMessageCubit } from './private_message_holders'

export function buildPrivateMessagePage(
  get: Lookup,
  conversation: Conversation,
  isAtNewest: boolean,
): ReactNode {
  return (
    <PrivateMessagePage
      conversation={conversation}
      createChat={() => createPrivateMessageCubit(get, conversation, isAtNewest)}
      createBlocks={() => createBlockedUsersCubit(get)}
      createComposer={(chat) => createComposerCubit(get, chat)}
    />
  )
}
