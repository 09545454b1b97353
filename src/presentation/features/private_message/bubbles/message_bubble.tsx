import { memo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { OpenLocalReplyTargetEvent } from '../private_message_event'
import { MessageFooter } from './message_footer'
import { decryptionErrors, RepliedMessagePreview } from './replied_message_preview'
import { SmartMessageText } from './smart_message_text'
import { directionOfEnd, isOnlyEmojis } from './split_message_text'

interface MessageBubbleProps {
  chat: ListedChat
  message: PrivateMessageViewModel
}

/** One message. It renders again only when that changes, or its own file moves. */
export const MessageBubble = memo(function MessageBubble({ chat, message }: MessageBubbleProps) {
  const translate = useTranslate()
  const { decryptionStatus: status, localId, payload, repliedMessage: reply } = message
  const text = status === 'success' ? payload.content : translate.get(decryptionErrors[status])
  const isEmoji = status === 'success' && !reply && isOnlyEmojis(payload.content)
  return (
    <div className="bubble" data-look={isEmoji ? 'emoji' : status === 'success' ? 'text' : 'damaged'}>
      {reply && (
        <RepliedMessagePreview reply={reply} onTap={() => chat.add(new OpenLocalReplyTargetEvent(message))} />
      )}
      <p className="text" dir={directionOfEnd(text, translate.language === 'fa' ? 'rtl' : 'ltr')}>
        {status === 'success' ? <SmartMessageText chat={chat} localId={localId} text={text} /> : text}
        <MessageFooter message={message} />
      </p>
    </div>
  )
})
