import type { ReactNode } from 'react'
import type { ImageMessage } from '@/domain/entities/media/media_message'
import { useBlocState } from '@/platform/bloc/hooks'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { MediaPreview } from './media_preview'

interface MessagePictureProps {
  chat: ListedChat
  message: PrivateMessageViewModel
  media: ImageMessage
  fit?: 'cover' | 'contain'
  children?: ReactNode
}

/** The picture that a message carries, in all the room around it. */
export function MessagePicture({ chat, message, media, fit, children }: MessagePictureProps) {
  const file = useBlocState(chat.files, (files) => files.get(message.localId))
  return (
    <MediaPreview
      chat={chat}
      message={message}
      media={media}
      file={file}
      picture={file?.isHere ? file.path : null}
      pictureKey={file?.media.fileKey ?? null}
      fit={fit}
    >
      {children}
    </MediaPreview>
  )
}
