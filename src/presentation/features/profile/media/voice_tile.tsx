import { Box, Typography } from '@mui/material'
import { toCalendarDate, toSendDateTimeFormated } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { ChatTheme } from '@/core/theme/chat_theme'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { useCubitState } from '@/platform/state_holders/hooks'
import { MessageVoice } from '@/presentation/shared/messages/message_voice'
import type { ProfileMediaCubit } from './profile_media_cubit'
import { useMessageMedia } from './use_message_media'

interface VoiceTileProps {
  message: PrivateMessage
  cubit: ProfileMediaCubit
}

/** A voice message that looks as in its chat, but takes the full width. */
export function VoiceTile({ message, cubit }: VoiceTileProps) {
  const translate = useTranslate()
  const { language } = translate
  const media = useMessageMedia(cubit, message)
  const isOpened = useCubitState(cubit.files, (files) => files.has(media.messageId))
  const isMine = message.senderId === message.userAccountId
  const sentAt = new Date(message.sentAt)
  return (
    <LeftToRight>
      <Box
        sx={{
          ...(isMine ? ChatTheme.sentBubbleDecoration : ChatTheme.receivedBubbleDecoration),
          padding: '8px 12px',
        }}
      >
        {isOpened ? (
          <MessageVoice {...media} />
        ) : (
          <Typography variant="bodySmall" dir="auto">
            {translate.get('chat.opening_message')}
          </Typography>
        )}
        <Typography
          component="time"
          variant="labelSmall"
          sx={[
            { display: 'block', textAlign: 'right', fontWeight: 400 },
            isMine ? ChatTheme.timeRightTextStyle : ChatTheme.timeLeftTextStyle,
          ]}
        >
          {toCalendarDate(sentAt, language)} {toSendDateTimeFormated(sentAt, language).trim()}
        </Typography>
      </Box>
    </LeftToRight>
  )
}
