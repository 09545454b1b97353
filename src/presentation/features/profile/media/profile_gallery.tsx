import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { useCubitState } from '@/platform/state_holders/hooks'
import {
  FullScreenImageGallery,
  type GalleryItem,
} from '@/presentation/shared/media/full_screen_image_gallery'
import { MessagePicture } from '@/presentation/shared/messages/message_picture'
import type { ProfileMediaCubit } from './profile_media_cubit'
import { useMessageMedia } from './use_message_media'

interface ProfileGalleryProps {
  cubit: ProfileMediaCubit
  /** The picture that was tapped. */
  initial: PrivateMessage
}

/** Shows the pictures of a profile in full screen, without those that cannot be opened. */
export function ProfileGallery({ cubit, initial }: ProfileGalleryProps) {
  const messages = useCubitState(cubit, ({ tabs }) => tabs.image.messages)
  const items = messages.flatMap(({ message }) => itemOf(cubit, message) ?? [])
  return <FullScreenImageGallery items={items} initialId={initial.id ?? -1} />
}

function itemOf(cubit: ProfileMediaCubit, message: PrivateMessage): GalleryItem | null {
  const media = message.id === null ? undefined : cubit.files.state.get(message.id)?.media
  if (message.id === null || media?.type !== 'image') return null
  const { width, height } = media
  return { id: message.id, width, height, view: <GalleryPicture cubit={cubit} message={message} /> }
}

function GalleryPicture({ cubit, message }: { cubit: ProfileMediaCubit; message: PrivateMessage }) {
  return <MessagePicture {...useMessageMedia(cubit, message)} fit="contain" />
}
