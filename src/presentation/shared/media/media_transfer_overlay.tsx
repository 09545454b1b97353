/*
 * Shows how far the transfer of a file has come and offers the button that starts, repeats or
 * cancels it. The status of the file chooses between the two forms: a moving file gets a progress
 * ring, a cancel button and a caption with its stage, others get a start button and their size.
 * The components keep no state; they draw what they are given and report taps through the two
 * callbacks. The overlay combines the control and the caption, which are also exported for use
 * apart from it.
 */
import CloseRounded from '@mui/icons-material/CloseRounded'
import CloudDownloadOutlined from '@mui/icons-material/CloudDownloadOutlined'
import CloudUploadOutlined from '@mui/icons-material/CloudUploadOutlined'
import CompressRounded from '@mui/icons-material/CompressRounded'
import DownloadRounded from '@mui/icons-material/DownloadRounded'
import HourglassEmptyRounded from '@mui/icons-material/HourglassEmptyRounded'
import UploadRounded from '@mui/icons-material/UploadRounded'
import { CircularProgress } from '@mui/material'
import { styled } from '@mui/material/styles'
import { type MediaPipelinePhase, percentOf } from '@/application/media/media_pipeline_reporter'
import { toFileSizeString } from '@/core/formats/format_size'
import { useTranslate } from '@/core/texts/translate'
import { black, white, withAlpha } from '@/core/theme/colors'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'
import { guideSilence } from '@/presentation/shared/guide/guide_marks'
import type { MessageFile } from '@/presentation/shared/messages/message_files_cubit'

/** The state of a file's upload or download, in chats and elsewhere. */
export interface FileOnItsWay extends Pick<MessageFile, 'status' | 'phase' | 'isHere'> {
  /** In bytes; 0 if it is unknown. */
  readonly size: number
}

interface MediaTransferProps {
  file: FileOnItsWay
  /** Starts the upload or download, or tries it again. */
  onStart: () => void
  onCancel: () => void
}

/** Covers a picture or a video until it has been uploaded or downloaded. */
export function MediaTransferOverlay({ file, onStart, onCancel }: MediaTransferProps) {
  const { status, phase, size } = file
  // A lost file gets no overlay, whereas the control on its own would still offer another try for
  // it.
  if (status === 'done' || status === 'lost') return null
  return (
    <Overlay data-moving={status === 'moving'}>
      <MediaTransferControl file={file} onStart={onStart} onCancel={onCancel} />
      {status === 'moving' ? (
        <MediaStageCaption phase={phase} size={size} />
      ) : (
        size > 0 && <MediaSize bytes={size} />
      )}
    </Overlay>
  )
}

/** The button that starts or cancels a transfer, with its progress around it. */
export function MediaTransferControl({ file, onStart, onCancel }: MediaTransferProps) {
  const translate = useTranslate()
  const { status, phase, isHere } = file
  // Unlike the overlay, the control disappears only for a finished file.
  if (status === 'done') return null
  if (status !== 'moving') {
    // Any status left here other than "waiting" is named as another try. The icon does not depend
    // on the status but on isHere.
    const label = translate.get(status === 'waiting' ? 'label.download' : 'label.try_again')
    return (
      <Control type="button" aria-label={label} onClick={onStart}>
        {isHere ? <UploadRounded /> : <DownloadRounded />}
      </Control>
    )
  }
  // Null if the phase has no percentage. The ring then gets no variant and falls back to its
  // default, which spins without a value.
  const percent = percentOf(phase)
  return (
    <Control
      {...guideSilence(true)}
      type="button"
      aria-label={translate.get('label.media_cancel')}
      onClick={onCancel}
    >
      <CircularProgress
        color="inherit"
        size="100%"
        thickness={3}
        {...(percent !== null && { variant: 'determinate', value: percent })}
      />
      <CloseRounded />
    </Control>
  )
}

/**
 * Looked up by the stage of the phase, so a new stage needs an entry here, and also a text whose
 * key ends with its name.
 */
const stageIcons = {
  preparing: HourglassEmptyRounded,
  encoding: CompressRounded,
  uploading: CloudUploadOutlined,
  downloading: CloudDownloadOutlined,
}

interface MediaStageCaptionProps {
  phase: MediaPipelinePhase
  /** In bytes. Left out if the size is shown elsewhere. */
  size?: number
}

/** Tells what is happening to a file, such as its upload, and how far that is. */
export function MediaStageCaption({ phase, size = 0 }: MediaStageCaptionProps) {
  const translate = useTranslate()
  const Icon = stageIcons[phase.stage]
  const percent = percentOf(phase)
  return (
    <Caption>
      <Icon />
      <span>{translate.get(`label.media_stage_${phase.stage}`)}</span>
      {percent !== null && <SteadyNumbers text={translate.get('label.percent', { n: percent })} />}
      {size > 0 && <MediaSize bytes={size} />}
    </Caption>
  )
}

/**
 * The direction is fixed so that the number and its unit keep their order inside a right-to-left
 * text.
 */
function MediaSize({ bytes }: { bytes: number }) {
  const { language } = useTranslate()
  return <span dir="ltr">{toFileSizeString(bytes, language)}</span>
}

/**
 * Fills the nearest positioned ancestor, so the container of the picture has to be positioned.
 * React writes the boolean data-moving as the text "true" or "false", which the selector matches
 * to darken the picture further during a transfer. The button rule is more specific than the
 * control's own style and so replaces its theme colours with white on black. The span rule centres
 * the caption's pieces when they wrap.
 */
const Overlay = styled('div')(({ theme }) => ({
  ...theme.typography.labelSmall,
  position: 'absolute',
  inset: 0,
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  gap: 6,
  color: white(1),
  textShadow: `0 0 3px ${black(0.6)}`,
  backgroundColor: black(0.18),
  '&[data-moving="true"]': { backgroundColor: black(0.42) },
  '& button': { color: white(1), backgroundColor: black(0.5) },
  '& > span': { justifyContent: 'center' },
}))

/**
 * The children share one grid cell, which puts the cross in the middle of the ring. The ring fills
 * what the padding leaves: 44 less 2 on either side, so 40 pixels.
 */
const Control = styled('button')(({ theme: { roles } }) => ({
  position: 'relative',
  flex: 'none',
  display: 'grid',
  placeItems: 'center',
  width: 44,
  height: 44,
  padding: 2,
  border: 0,
  borderRadius: '50%',
  cursor: 'pointer',
  color: roles.primary,
  backgroundColor: withAlpha(roles.primary, 0.14),
  '& > *': { gridArea: '1 / 1' },
  '& .MuiCircularProgress-track': { color: 'inherit', opacity: 0.22 },
  '&:focus-visible': { outline: '2px solid currentColor', outlineOffset: 2 },
}))

/**
 * The text inside a piece never breaks, so wrapping moves the stage, the percentage or the size to
 * the next line as a whole. The gap of 0 applies between lines, 4px between neighbours.
 */
const Caption = styled('span')(({ theme }) => ({
  ...theme.typography.labelSmall,
  color: 'inherit',
  display: 'flex',
  // With a large font, the caption needs a second line.
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: '0 4px',
  maxWidth: '100%',
  whiteSpace: 'nowrap',
  '& svg': { fontSize: 14 },
}))
