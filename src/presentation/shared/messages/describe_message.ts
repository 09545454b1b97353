import type { Translate } from '@/core/texts/translate'
import type { MessageType } from '@/domain/chat/messages/message_type'

/**
 * In characters: more than a line has room for. The rest is cut off, because the browser would measure all of the text.
 */
const longestLine = 500

/** Describes a message in one line, for places that do not show it itself. `text` is used only for the type `text`. */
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
