import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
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
  /** A timed message that the user has not revealed yet. */
  isCovered: boolean
  onReveal: () => void
}

interface MessagePictureProps extends MessageMediaProps {
  /** The blur hash from the message itself, until its file has been found. */
  blurHash?: string
  fit?: 'cover' | 'contain' | 'scale-down'
  /** The controls that are shown once the file is here and may be seen. */
  children?: (file: MessageFile) => ReactNode
}

/**
 * The picture of a message, or the preview of its video. Over it lie the state of the transfer, the cover of a timed
 * message, or `children`.
 */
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
        problem={problemOf(file)}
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

function problemOf(file: MessageFile | null | undefined): TextKey | undefined {
  if (file === null) return 'errors.file_damaged'
  return file?.status === 'lost' ? 'errors.media_source_missing' : undefined
}
