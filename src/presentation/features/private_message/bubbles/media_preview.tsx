import type { ReactNode } from 'react'
import { type ImageMessage, selectedDuration, type VideoMessage } from '@/domain/entities/media/media_message'
import type { FilePath } from '@/domain/value_objects/files/file_path'
import { EphemeralRevealOverlay } from '@/presentation/shared/media/ephemeral_media'
import { MediaTransferOverlay } from '@/presentation/shared/media/media_transfer_overlay'
import { SecureImage } from '@/presentation/shared/media/secure_image'
import type { MessageFile } from '@/presentation/shared/message_files/message_files_cubit'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { RevealTimedFileMessageEvent } from '../private_message_event'

interface MediaPreviewProps {
  chat: ListedChat
  message: PrivateMessageViewModel
  media: ImageMessage | VideoMessage
  /** Nothing until the device has been searched for it. */
  file: MessageFile | undefined
  /** The picture that stands for the message, once it is here. */
  picture: FilePath | null
  pictureKey: string | null
  fit?: 'cover' | 'contain'
  onRevealed?: () => void
  /** What can be done with a file that is here and open. */
  children: ReactNode
}

/** The picture of a message, with whatever still stands between it and its viewer. */
export function MediaPreview({
  chat,
  message,
  media,
  file,
  picture,
  pictureKey,
  fit,
  onRevealed,
  children,
}: MediaPreviewProps) {
  const { localId, isCovered } = message
  const { blurHash, size, type } = media
  const isDone = file?.status === 'done'
  const reveal = () => {
    chat.add(new RevealTimedFileMessageEvent(message))
    onRevealed?.()
  }
  return (
    <>
      <SecureImage path={isCovered ? null : picture} fileKey={pictureKey} blurHash={blurHash} fit={fit} />
      {file && !isDone && (
        <MediaTransferOverlay
          file={{ ...file, size }}
          onStart={() => chat.files.transfer(localId)}
          onCancel={() => chat.files.cancel(localId)}
        />
      )}
      {isDone && isCovered && (
        <EphemeralRevealOverlay
          medium={type}
          seconds={type === 'video' ? selectedDuration(media) : 0}
          onReveal={reveal}
        />
      )}
      {isDone && !isCovered && children}
    </>
  )
}
