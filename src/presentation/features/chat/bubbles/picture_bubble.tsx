import { useTranslate } from '@/core/texts/translate'
import type { ImageMessage } from '@/domain/media/media_message'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { MessagePicture } from '@/presentation/shared/messages/message_picture'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { ChatGallery } from './chat_gallery'
import { MediaFrame } from './media_frame'
import { mediaOf } from './media_of'

interface PictureBubbleProps {
  chat: MessageListChat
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
        <MessagePicture {...mediaOf(chat, message)} blurHash={media.blurHash} fit={fit}>
          {() => (
            <button
              type="button"
              className="open"
              data-main
              tabIndex={-1}
              aria-label={translate.get('label.image')}
              onClick={open}
            />
          )}
        </MessagePicture>
      )}
    </MediaFrame>
  )
}
