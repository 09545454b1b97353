import { memo, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { directionIn, readLines } from '@/core/theme/text_direction'
import { longestText } from '@/domain/chat/messages/longest_text'
import { MessageVoice } from '@/presentation/shared/messages/message_voice'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { mediaOf } from './media_of'
import { MessageFooter } from './message_footer'
import { PictureBubble } from './picture_bubble'
import { decryptionErrors, RepliedMessagePreview } from './replied_message_preview'
import { SmartMessageText } from './smart_message_text'
import { isOnlyEmojis } from './split_message_text'
import { VideoBubble } from './video_bubble'

interface MessageBubbleProps {
  chat: MessageListChat
  message: PrivateMessageViewModel
}

/** One message. Renders again when this message or its file changes, but not when others do. */
export const MessageBubble = memo(function MessageBubble({ chat, message }: MessageBubbleProps) {
  const { decryptionStatus: status, payload, repliedMessage: reply, media } = message
  const isEmoji = status === 'success' && !media && !reply && isOnlyEmojis(payload.content)
  return (
    <div
      className="bubble"
      data-look={media?.type ?? (isEmoji ? 'emoji' : status === 'success' ? 'text' : 'damaged')}
    >
      {reply && <RepliedMessagePreview reply={reply} onTap={() => chat.openReplyTarget(message)} />}
      {media?.type === 'image' ? (
        <PictureBubble chat={chat} message={message} media={media} />
      ) : media?.type === 'video' ? (
        <VideoBubble chat={chat} message={message} media={media} />
      ) : media ? (
        <div className="voice">
          <MessageVoice {...mediaOf(chat, message)} />
          <MessageFooter message={message} />
        </div>
      ) : (
        <TextBubble chat={chat} message={message} />
      )}
    </div>
  )
})

function TextBubble({ chat, message }: MessageBubbleProps) {
  const translate = useTranslate()
  const [length, setLength] = useState(longestText)
  const { decryptionStatus: status, localId, payload } = message
  const whole = status === 'success' ? payload.content : translate.get(decryptionErrors[status])
  const isWhole = whole.length <= length
  const text = isWhole ? whole : `${whole.slice(0, length)}…`
  return (
    // The paragraph has the direction of its last line, so that the footer stands where that line ends.
    <p className="text" dir={readLines(text).at(-1)?.direction ?? directionIn(translate.language)}>
      {status === 'success' ? <SmartMessageText chat={chat} localId={localId} text={text} /> : text}
      {!isWhole && (
        <button type="button" className="rest" tabIndex={-1} onClick={() => setLength(length + longestText)}>
          {translate.get('chat.show_more')}
        </button>
      )}
      <MessageFooter message={message} />
    </p>
  )
}
