/*
 * Draws one media file as layers that fill the container: the picture, the overlay of a transfer,
 * and a button across the tile once the file can be opened. `MediaTile` is driven by its props
 * alone and leaves it to the caller where the file comes from. `AttachmentTile` feeds it from the
 * state of a `WorkoutMediaCubit`, which `downloadOf` turns into the terms of the overlay, and
 * passes taps back to that cubit or to `onOpen`.
 */
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { ButtonBase } from '@mui/material'
import { styled } from '@mui/material/styles'
import type { ReactNode } from 'react'
import type { WorkoutMediaState } from '@/application/workout/media/workout_media_service'
import { useTranslate } from '@/core/texts/translate'
import { black, white } from '@/core/theme/colors'
import type { FilePath } from '@/domain/media/file_path'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { useCubitState } from '@/platform/state_holders/hooks'
import { type FileOnItsWay, MediaTransferOverlay } from '@/presentation/shared/media/media_transfer_overlay'
import { SecureImage } from '@/presentation/shared/media/secure_image'
import type { WorkoutMediaCubit } from './workout_media_cubit'

interface MediaTileProps {
  isVideo: boolean
  picture: FilePath | null
  blurHash: string
  /** Null until it is known whether the file is on this device. */
  file: FileOnItsWay | null
  onStart: () => void
  onCancel: () => void
  /** Called for a tap on a file that was transferred completely. */
  onOpen?: () => void
  name: string
  /** Shown in the corners of the tile. */
  children?: ReactNode
}

/** A picture or a video that fills its container, with the progress of its transfer. */
export function MediaTile({
  isVideo,
  picture,
  blurHash,
  file,
  onStart,
  onCancel,
  onOpen,
  name,
  children,
}: MediaTileProps) {
  const translate = useTranslate()
  // While `file` is null this is false too, so a tile of unknown status has neither overlay, play
  // sign nor button.
  const isDone = file?.status === 'done'
  const canOpen = isDone && onOpen !== undefined
  return (
    <Tile>
      <SecureImage path={picture} blurHash={blurHash} isNamed={canOpen} />
      {file && <MediaTransferOverlay file={file} onStart={onStart} onCancel={onCancel} />}
      {canOpen && (
        <ButtonBase
          className="open"
          focusRipple
          aria-label={`${translate.get(isVideo ? 'media.video.play' : 'label.image')} ${name}`.trim()}
          onClick={onOpen}
        />
      )}
      {isDone && isVideo && <PlayArrowRounded className="play" />}
      {children}
    </Tile>
  )
}

interface AttachmentTileProps {
  attachment: WorkoutMediaAttachment
  media: WorkoutMediaCubit
  onOpen: (attachment: WorkoutMediaAttachment) => void
  children?: ReactNode
}

/** An attached file, which can be downloaded and opened. */
export function AttachmentTile({ attachment, media, onOpen, children }: AttachmentTileProps) {
  // Looked up by `fileId`, not by the attachment's own `id`. Until the cubit has an entry this is
  // undefined, and the tile gets no picture, only the `blurHash`.
  const file = useCubitState(media, ({ files }) => files.get(attachment.fileId))
  const isVideo = attachment.fileType === 'video'
  return (
    <MediaTile
      isVideo={isVideo}
      picture={(isVideo ? file?.previewPath : file?.localPath) ?? null}
      blurHash={attachment.blurHash}
      file={file ? downloadOf(file) : null}
      onStart={() => media.download(attachment)}
      onCancel={() => media.cancel(attachment)}
      onOpen={() => onOpen(attachment)}
      name={attachment.displayName}
    >
      {children}
    </MediaTile>
  )
}

/**
 * The order of the checks matters: a running download wins over an existing path, so `downloading:
 * true` with a `localPath` gives 'moving'. A path alone gives 'done', neither gives 'waiting'.
 */
export function downloadOf({ localPath, downloading, progress, size }: WorkoutMediaState): FileOnItsWay {
  return {
    status: downloading ? 'moving' : localPath ? 'done' : 'waiting',
    phase: { stage: 'downloading', fraction: progress },
    isHere: false,
    size: size ?? 0,
  }
}

/**
 * The play sign is painted over the button that opens the file, so it needs `pointerEvents:
 * 'none'` to let taps through. With `content-box`, its 28px icon and 8px of padding on each side
 * make a circle of 44px.
 */
const Tile = styled('div')(({ theme: { roles } }) => ({
  position: 'relative',
  width: '100%',
  height: '100%',
  overflow: 'hidden',
  borderRadius: 16,
  backgroundColor: roles.surfaceContainerHighest,
  '& > .open': { position: 'absolute', inset: 0, borderRadius: 'inherit' },
  '& > .play': {
    position: 'absolute',
    inset: 0,
    margin: 'auto',
    padding: 8,
    boxSizing: 'content-box',
    fontSize: 28,
    borderRadius: '50%',
    color: white(1),
    backgroundColor: black(0.58),
    pointerEvents: 'none',
  },
}))
