import { useTranslate } from '@/core/texts/translate'
import type { ImageMessage } from '@/domain/entities/media/media_message'
import { useNavigator } from '@/platform/navigation/navigator_view'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { ChatGallery } from './chat_gallery'
import { MediaFrame } from './media_frame'
import { MessagePicture } from './message_picture'

interface PictureBubbleProps {
  chat: ListedChat
  message: PrivateMessageViewModel
  media: ImageMessage
}

export function PictureBubble({ chat, message, media }: PictureBubbleProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const open = () => navigator.push(() => <ChatGallery chat={chat} initialId={message.localId} />)
  return (
    <MediaFrame message={message} size={media}>
      {(fit) => (
        <MessagePicture chat={chat} message={message} media={media} fit={fit}>
          <button
            type="button"
            className="open"
            data-main
            tabIndex={-1}
            aria-label={translate.get('label.image')}
            onClick={open}
          />
        </MessagePicture>
      )}
    </MediaFrame>
  )
}
