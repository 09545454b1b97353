import { toSendDateTimeFormated } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { directionIn } from '@/core/theme/text_direction'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { StatusIcon } from './status_icon'
import { VisualTtlIndicator } from './visual_ttl_indicator'

/** Shows when a message was sent, its timer, whether it was edited, and the delivery status of an own message. */
export function MessageFooter({ message }: { message: PrivateMessageViewModel }) {
  const translate = useTranslate()
  const { isMine, editedAt, expiresAt, payload, sentAt, status, ttlSeconds, type } = message
  const isTimed = payload.encryptionType === 'e2ee' && ttlSeconds !== null && ttlSeconds > 0
  return (
    // In a text message, the footer inherits the direction of the text.
    <span className="footer" dir={type === 'text' ? undefined : directionIn(translate.language)}>
      {editedAt !== null && <span>{translate.get('chat.edited')}</span>}
      {isTimed && <VisualTtlIndicator ttlSeconds={ttlSeconds} expiresAt={expiresAt} />}
      <time>{toSendDateTimeFormated(new Date(sentAt), translate.language).trim()}</time>
      {isMine && <StatusIcon status={status} />}
    </span>
  )
}
