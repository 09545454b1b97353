import type { ReactNode } from 'react'
import { selectedDuration } from '@/domain/media/media_message'
import { useCubitState } from '@/platform/state_holders/hooks'
import { EphemeralRevealOverlay } from '@/presentation/shared/media/ephemeral_media'
import { MediaTransferOverlay } from '@/presentation/shared/media/media_transfer_overlay'
import { SecureImage } from '@/presentation/shared/media/secure_image'
import type { MessageFile, MessageFilesCubit } from './message_files_cubit'

export interface MessageMediaProps {
  files: Pick<MessageFilesCubit, 'cancel' | 'state' | 'stream' | 'transfer'>
  /** The local id of the message. */
  messageId: number
  /** A timed message that its viewer has not uncovered yet. */
  isCovered: boolean
  onReveal: () => void
}

interface MessagePictureProps extends MessageMediaProps {
  /** What the message tells of the picture, for as long as its file is looked for. */
  blurHash?: string
  fit?: 'cover' | 'contain' | 'scale-down'
  /** What can be done once the file is here and may be seen. */
  children?: (file: MessageFile) => ReactNode
}

/** The picture that a message carries, or that of its video, with whatever still stands between it and its viewer. */
export function MessagePicture({
  files,
  messageId,
  isCovered,
  onReveal,
  blurHash,
  fit,
  children,
}: MessagePictureProps) {
  const file = useCubitState(files, (all) => all.get(messageId))
  const media = file?.media.type === 'voice' ? undefined : file?.media
  const picture = isCovered ? null : file?.picture
  const isDone = file?.status === 'done'
  const controls = isDone && !isCovered && children?.(file)
  return (
    <>
      <SecureImage
        path={picture?.path ?? null}
        fileKey={picture?.fileKey}
        blurHash={media?.blurHash || blurHash}
        isDamaged={file === null}
        isNamed={Boolean(controls)}
        fit={fit}
      />
      {file && media && (
        <MediaTransferOverlay
          file={{ ...file, size: media.size }}
          onStart={() => files.transfer(messageId)}
          onCancel={() => files.cancel(messageId)}
        />
      )}
      {isDone && media && isCovered && (
        <EphemeralRevealOverlay
          medium={media.type}
          seconds={media.type === 'video' ? selectedDuration(media) : 0}
          onReveal={onReveal}
        />
      )}
      {controls}
    </>
  )
}
