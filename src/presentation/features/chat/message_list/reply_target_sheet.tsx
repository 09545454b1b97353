import { Box } from '@mui/material'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { longestText } from '@/domain/chat/messages/longest_text'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { useCloseWhen } from '@/presentation/shared/dialogs/use_close_when'
import { DirectedText } from '@/presentation/shared/layout/directed_text'
import { describeMessage } from '@/presentation/shared/messages/describe_message'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { MessageListChat } from './message_list_chat'

/**
 * Shows a quoted message that could not be loaded into the list. Closes if the message is gone or cannot be decrypted.
 */
export function ReplyTargetSheet({ chat, messageId }: { chat: MessageListChat; messageId: string }) {
  const translate = useTranslate()
  const [message, setMessage] = useState<PrivateMessageViewModel | null>()
  useEffect(() => {
    const subscription = chat.watchReplyTarget(messageId).subscribe(setMessage)
    return () => subscription.unsubscribe()
  }, [chat, messageId])
  useCloseWhen(message === null)
  return (
    <>
      <SheetHandle />
      <Box
        dir="auto"
        sx={({ typography }) => ({
          ...typography.bodyLarge,
          minHeight: '3lh',
          maxHeight: '60vh',
          overflowY: 'auto',
          padding: '0 24px calc(24px + env(safe-area-inset-bottom))',
          whiteSpace: 'pre-wrap',
          overflowWrap: 'anywhere',
          userSelect: 'text',
        })}
      >
        {message?.type === 'text' ? (
          <DirectedText>{message.payload.content.slice(0, longestText)}</DirectedText>
        ) : (
          message && describeMessage(message.type, '', translate)
        )}
      </Box>
    </>
  )
}
