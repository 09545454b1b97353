import type { ReactNode } from 'react'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PrivateMessagePage } from '@/presentation/features/private_message/pages/private_message_page'
import { createComposerCubit, createPrivateMessageBloc } from './private_message_holders'
import { createBlockedUsersCubit } from './profile_holders'

export function buildPrivateMessagePage(get: Lookup, conversation: Conversation): ReactNode {
  return (
    <PrivateMessagePage
      conversation={conversation}
      createBloc={() => createPrivateMessageBloc(get, conversation)}
      createBlocks={() => createBlockedUsersCubit(get)}
      createComposer={(chat) => createComposerCubit(get, chat)}
    />
  )
}
