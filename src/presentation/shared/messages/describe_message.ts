import type { Translate } from '@/core/texts/translate'
import type { MessageType } from '@/domain/chat/messages/message_type'

/** More than any line has room for. A browser measures all that it is given. */
const longestLine = 500

/** A message in one line, for where it cannot be shown itself. `text` counts for a text only. */
export function describeMessage(type: MessageType, text: string, translate: Translate): string {
  switch (type) {
    case 'text':
      return text.slice(0, longestLine).trim() || translate.get('label.message')
    case 'image':
      return `📷 ${translate.get('label.image')}`
    case 'voice':
      return `🎵 ${translate.get('label.voice')}`
    case 'video':
      return `🎥 ${translate.get('label.chat_video')}`
  }
}
