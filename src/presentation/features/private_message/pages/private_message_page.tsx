import { Box } from '@mui/material'
import { ChatTheme } from '@/core/theme/chat_theme'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { hidesPhoto } from '@/domain/entities/presence/user_state'
import { useOwned } from '@/platform/bloc/hooks'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { NotificationConversationScope } from '@/presentation/features/notifications/notification_conversation_scope'
import { ProfileRefreshScope } from '@/presentation/features/profile/refresh/profile_refresh_scope'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { useFreshUserState } from '@/presentation/shared/presence/use_fresh_user_state'
import { PrivateChatAppBar } from '../app_bar/private_chat_app_bar'
import { Composer } from '../composer/composer'
import type { ComposerCubit } from '../composer/composer_cubit'
import { MessageList } from '../message_list/message_list'
import type { PrivateMessageBloc } from '../private_message_bloc'

const fiveMinutes = 300_000

interface PrivateMessagePageProps {
  conversation: Conversation
  createBloc: () => PrivateMessageBloc
  createComposer: (chat: PrivateMessageBloc) => ComposerCubit
}

/** One conversation. */
export function PrivateMessagePage({ conversation, ...holders }: PrivateMessagePageProps) {
  const { accountId, peerId } = conversation
  return (
    <NotificationConversationScope accountUserId={accountId} peerUserId={peerId}>
      <ProfileRefreshScope maxAge={fiveMinutes}>
        <PrivateChatView {...holders} />
      </ProfileRefreshScope>
    </NotificationConversationScope>
  )
}

function PrivateChatView({ createBloc, createComposer }: Omit<PrivateMessagePageProps, 'conversation'>) {
  const navigator = useNavigator()
  const profiles = useService(UserProfileRouteBuilder)
  const chat = useOwned(createBloc)
  const { peerId } = chat.conversation
  const peer = useFreshUserState(peerId)
  const openProfile = (userId: string) =>
    void navigator.push(() => profiles.buildProfile({ userId, isFromChat: userId === peerId }))
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <PrivateChatAppBar
        chat={chat}
        showPhoto={peer !== null && !hidesPhoto(peer)}
        onOpenProfile={() => openProfile(peerId)}
        actions={null}
      />
      <Box component="main" sx={{ ...columnStyle, ...ChatTheme.backgroundDecoration }}>
        <MessageList chat={chat} />
        <Composer chat={chat} createCubit={() => createComposer(chat)} />
      </Box>
    </Box>
  )
}

const columnStyle = { display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 } as const
