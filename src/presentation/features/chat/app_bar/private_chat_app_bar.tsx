import { AppBar, Box, ButtonBase } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { BackButton } from '@/presentation/shared/layout/app_scaffold'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { FrameWidget } from '@/presentation/shared/pictures/frame_widget'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { VisibleProfileView } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import type { PrivateMessageCubit } from '../private_message_cubit'
import { ChatSubtitleIndicator } from './chat_subtitle_indicator'

interface PrivateChatAppBarProps {
  chat: PrivateMessageCubit
  /** False if the user or the peer has blocked the other, if the peer's account is deleted, and until this is known. */
  showPhoto: boolean
  onOpenProfile: () => void
  actions: ReactNode
}

/** The bar above a chat: the peer's photo, name and presence, and the buttons in `actions`. */
export function PrivateChatAppBar({ chat, showPhoto, onOpenProfile, actions }: PrivateChatAppBarProps) {
  const { peerId } = chat.conversation
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(peerId)
  const name = profile?.isDeleted ? translate.get('label.account_deleted') : profile?.name || '-'
  return (
    <AppBar component="header" sx={{ zIndex: 1, paddingTop: 'env(safe-area-inset-top)' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', minHeight: 56, paddingInline: '4px' }}>
        <BackButton />
        <VisibleProfileView userId={peerId}>
          <ButtonBase onClick={onOpenProfile} sx={titleStyle}>
            <div {...guideStep('conversation.profile')}>
              <FrameWidget size={48}>
                <AvatarView userId={peerId} size={48} showPhoto={showPhoto} />
              </FrameWidget>
            </div>
            <Box sx={{ display: 'flex', flexDirection: 'column', alignItems: 'start', flex: 1, minWidth: 0 }}>
              <WrittenText component="h1" variant="titleSmall" noWrap sx={{ maxWidth: '100%' }}>
                {isLoading ? '…' : name}
              </WrittenText>
              <ChatSubtitleIndicator chat={chat} />
            </Box>
          </ButtonBase>
        </VisibleProfileView>
        {actions}
      </Box>
    </AppBar>
  )
}

const titleStyle = {
  flex: 1,
  justifyContent: 'start',
  gap: '12px',
  minWidth: 0,
  padding: '4px',
  borderRadius: '28px',
  textAlign: 'start',
} as const
