import { useMemo } from 'react'
import { useCubitState } from '@/platform/state_holders/hooks'
import {
  FullScreenImageGallery,
  type GalleryItem,
} from '@/presentation/shared/media/full_screen_image_gallery'
import { MessagePicture } from '@/presentation/shared/messages/message_picture'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { mediaOf } from './media_of'

/** The pictures among the loaded messages of a chat, on a page of their own, in the order in which they were sent. */
export function ChatGallery({ chat, initialId }: { chat: MessageListChat; initialId: number }) {
  const messages = useCubitState(chat, (state) => state.messages)
  const items = useMemo(
    () => messages.toReversed().flatMap((message) => itemOf(chat, message) ?? []),
    [chat, messages],
  )
  return <FullScreenImageGallery items={items} initialId={initialId} />
}

function itemOf(chat: MessageListChat, message: PrivateMessageViewModel): GalleryItem | null {
  const { localId: id, media } = message
  if (media?.type !== 'image') return null
  const view = <MessagePicture {...mediaOf(chat, message)} blurHash={media.blurHash} fit="contain" />
  return { id, width: media.width, height: media.height, view }
}
