import type { ReactNode } from 'react'
import { selectedDuration } from '@/domain/entities/media/media_message'
import { useBlocState } from '@/platform/bloc/hooks'
import { EphemeralRevealOverlay } from '../media/ephemeral_media'
import { MediaTransferOverlay } from '../media/media_transfer_overlay'
import { SecureImage } from '../media/secure_image'
import type { MessageFile, MessageFilesCubit } from './message_files_cubit'

export interface MessageMediaProps {
  files: MessageFilesCubit
  /** The local id of the message. */
  messageId: number
  /** A timed message that its viewer has not uncovered yet. */
  isCovered: boolean
  onReveal: () => void
}

interface MessagePictureProps extends MessageMediaProps {
  fit?: 'cover' | 'contain'
  /** What can be done once the file is here and may be seen. */
  children?: (file: MessageFile) => ReactNode
}

/** The picture that a message carries, or that of its video, with whatever still stands between it and its viewer. */
export function MessagePicture({
  files,
  messageId,
  isCovered,
  onReveal,
  fit,
  children,
}: MessagePictureProps) {
  const file = useBlocState(files, (all) => all.get(messageId))
  if (!file || file.media.type === 'voice') return null
  const { media, isHere, path, thumbnailPath, status } = file
  const [picture, key] =
    media.type === 'video' ? [thumbnailPath, media.thumbnailFileKey] : [isHere ? path : null, media.fileKey]
  return (
    <>
      <SecureImage path={isCovered ? null : picture} fileKey={key} blurHash={media.blurHash} fit={fit} />
      <MediaTransferOverlay
        file={{ ...file, size: media.size }}
        onStart={() => files.transfer(messageId)}
        onCancel={() => files.cancel(messageId)}
      />
      {status === 'done' && isCovered && (
        <EphemeralRevealOverlay
          medium={media.type}
          seconds={media.type === 'video' ? selectedDuration(media) : 0}
          onReveal={onReveal}
        />
      )}
      {status === 'done' && !isCovered && children?.(file)}
    </>
  )
}
