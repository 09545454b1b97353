import { Box } from '@mui/material'
import { useEffect, useRef } from 'react'
import { ChatTheme } from '@/core/theme/chat_theme'
import { withAlpha } from '@/core/theme/colors'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { hidesPhoto, type UserState } from '@/domain/presence/user_state'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'
import { guidePage } from '@/presentation/shared/guide/guide_marks'
import { MediaPlayer } from '@/presentation/shared/media/media_player'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { NotificationConversationScope } from '@/presentation/shared/notifications/notification_conversation_scope'
import { useFreshUserState } from '@/presentation/shared/presence/use_fresh_user_state'
import type { BlockedUsersCubit } from '@/presentation/shared/profile/blocked_users_cubit'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { ChatSecurityButton } from '../app_bar/chat_security_button'
import { MoreActions } from '../app_bar/more_actions'
import { PrivateChatAppBar } from '../app_bar/private_chat_app_bar'
import { BlockedConversationInput, type Obstacle } from '../composer/blocked_conversation_input'
import { Composer } from '../composer/composer'
import type { ComposerCubit } from '../composer/composer_cubit'
import { MessageList } from '../message_list/message_list'
import { NewerHistoryControls } from '../message_list/newer_history_controls'
import { OvertakenClearing } from '../notices/overtaken_clearing'
import { useChatNotices } from '../notices/use_chat_notices'
import type { PrivateMessageCubit } from '../private_message_cubit'
import { chatRouteName, PrivateMessageRouteBuilder } from '../routing/private_message_route_builder'

const fiveMinutes = 300_000

interface PrivateMessagePageProps {
  conversation: Conversation
  createChat: () => PrivateMessageCubit
  createComposer: (chat: PrivateMessageCubit) => ComposerCubit
  createBlocks: () => BlockedUsersCubit
}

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

function PrivateChatView({
  createChat,
  createComposer,
  createBlocks,
}: Omit<PrivateMessagePageProps, 'conversation'>) {
  const navigator = useNavigator()
  const profiles = useService(UserProfileRouteBuilder)
  const workspaces = useService(WorkspaceRouteBuilder)
  const chat = useOwned(createChat)
  const blocks = useOwned(createBlocks)
  const { peerId } = chat.conversation
  const peer = useFreshUserState(peerId)
  const { profile } = useProfile(peerId)
  const obstacle = profile?.isDeleted ? 'peerIsDeleted' : peer && obstacleOf(peer)
  const isVeiled = peer?.hasBlockedMe ?? false
  const isOpen = useCubitState(chat, ({ status }) => status === 'success')

  const openProfile = (userId: string) =>
    void navigator.push(() => profiles.buildProfile({ userId, isFromChat: userId === peerId }))
  useChatNotices(chat, (role) => workspaces.buildOnboarding({ accountId: chat.conversation.accountId, role }))
  const player = useService(MediaPlayer)
  useEffect(() => player.stopVideo, [player])
  const hasStayed = useHasStayed()
  useEffects(chat, (effect) => {
    if (effect.name === 'openProfile' && hasStayed()) openProfile(effect.userId)
  })
  useNotices(blocks)
  const { newestWanted } = useService(PrivateMessageRouteBuilder)
  useEffect(() => {
    const name = chatRouteName(chat.conversation)
    const wishes = newestWanted.subscribe((wanted) => chatRouteName(wanted) === name && chat.showNewest())
    return () => wishes.unsubscribe()
  }, [newestWanted, chat])
  const wasVeiled = useRef(isVeiled)
  useEffect(() => {
    if (wasVeiled.current && !isVeiled) chat.restoreHistory()
    wasVeiled.current = isVeiled
  }, [chat, isVeiled])

  return (
    <Box
      {...guidePage('conversation', {
        isReady: isOpen,
        without: obstacle ? ['conversation.attach', 'conversation.voice'] : [],
      })}
      sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}
    >
      <PrivateChatAppBar
        chat={chat}
        showPhoto={peer !== null && !hidesPhoto(peer)}
        onOpenProfile={() => openProfile(peerId)}
        actions={
          <>
            <ChatSecurityButton chat={chat} />
            <MoreActions chat={chat} />
          </>
        }
      />
      <Box component="main" sx={{ ...columnStyle, ...ChatTheme.backgroundDecoration }}>
        <Box data-veiled={isVeiled} inert={isVeiled} sx={historyStyle}>
          <MessageList chat={chat} isInteractive={!isVeiled} canWrite={!obstacle} />
        </Box>
        <NewerHistoryControls chat={chat} />
        <OvertakenClearing chat={chat} />
        {obstacle ? (
          <BlockedConversationInput
            obstacle={obstacle}
            onUnblock={peer?.iBlockedPeer ? () => void blocks.setBlocked(peerId, false) : undefined}
          />
        ) : (
          <Composer chat={chat} createCubit={() => createComposer(chat)} />
        )}
      </Box>
    </Box>
  )
}

function obstacleOf({ isDeleted, hasBlockedMe, iBlockedPeer }: UserState): Obstacle | null {
  if (isDeleted) return 'peerIsDeleted'
  if (hasBlockedMe) return 'peerBlockedMe'
  return iBlockedPeer ? 'iBlockedPeer' : null
}

const columnStyle = { display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 } as const

/** While the peer blocks the user, the messages are blurred and cannot be read. */
const historyStyle = {
  ...columnStyle,
  position: 'relative',
  '&[data-veiled="true"]': {
    overflow: 'clip',
    '& > *': { filter: 'blur(7px)' },
    '&::after': {
      content: '""',
      position: 'absolute',
      inset: 0,
      backgroundColor: withAlpha('var(--surface)', 0.22),
    },
  },
} as const
