/*
 * Shows the files of movements as a scrolling row of tiles, either in place or in a sheet that a
 * button opens. `MovementMedia` reduces the attachments to one for each file of a known type and
 * hands them to `MediaStrip`. The strip gives them to a `WorkoutMediaCubit` only after it has been
 * visible; the tiles, the failure button and the button for downloading everything then all work
 * on that one cubit.
 */
import DownloadForOfflineOutlined from '@mui/icons-material/DownloadForOfflineOutlined'
import PermMediaOutlined from '@mui/icons-material/PermMediaOutlined'
import { Box, Button, IconButton, Typography } from '@mui/material'
import { styled } from '@mui/material/styles'
import { useMemo, useRef } from 'react'
import { WorkoutMediaService } from '@/application/workout/media/workout_media_service'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { MediaFailure } from './media_failure'
import { AttachmentTile } from './media_tile'
import { useHasBeenSeen } from './use_has_been_seen'
import { isKnownType, useWorkoutMedia } from './use_workout_media'
import { openWorkoutMedia } from './workout_media_page'

interface MovementMediaProps {
  accountId: string
  /** The files of one or more movements. */
  attachments: readonly WorkoutMediaAttachment[]
  /** A row of pictures, or one button that opens them. */
  form: 'strip' | 'button'
}

/** Pictures and videos that show how movements are done. */
export function MovementMedia({ accountId, attachments, form }: MovementMediaProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  // Memoized for more than speed: `useWorkoutMedia` calls `show` again for each new array, so the
  // array has to stay the same while `attachments` does.
  const shown = useMemo(() => {
    // The same movement may be in several sets.
    const byFile = new Map(attachments.filter(isKnownType).map((one) => [one.fileId, one]))
    // A `Map` keeps the place of the first entry but the value of the last. Files a, b, a
    // therefore give a, b, where a is the later attachment.
    return [...byFile.values()]
  }, [attachments])
  // Also covers a list that has only files of unknown types. The hooks have to stay above this
  // return, so that they run in every render.
  if (shown.length === 0) return null
  const strip = <MediaStrip accountId={accountId} attachments={shown} />
  if (form === 'strip') return strip
  const label = translate.get('workout.media.title')
  // The strip is mounted only when the sheet opens, so in the 'button' form no file is loaded
  // before the tap.
  const open = () =>
    navigator.push(
      () => (
        <Box sx={{ padding: 'calc(env(safe-area-inset-top) + 16px) 16px 0', overflow: 'auto' }}>
          {strip}
          <SheetHandle isAtFoot />
        </Box>
      ),
      { kind: 'topSheet', label },
    )
  return (
    <Button size="small" startIcon={<PermMediaOutlined />} onClick={open}>
      {label}
    </Button>
  )
}

/**
 * Expects each file once, because `fileId` is the key of its tile.
 */
function MediaStrip({ accountId, attachments }: Omit<MovementMediaProps, 'form'>) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const keeper = useService(WorkoutMediaService)
  const strip = useRef<HTMLDivElement>(null)
  // Files are loaded only when the user comes to them, because a program can have hundreds.
  const isSeen = useHasBeenSeen(strip)
  // Null before the strip has been seen, which keeps the cubit from being asked to show anything.
  // The tiles are rendered regardless, so the strip already has its height.
  const media = useWorkoutMedia({ accountId, keeper, attachments: isSeen ? attachments : null })
  return (
    <Box ref={strip} sx={{ marginTop: '8px' }}>
      {attachments.length > 1 && (
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
          <PermMediaOutlined color="primary" sx={{ fontSize: 20 }} />
          <Typography variant="titleSmall" component="h3" sx={{ flex: 1 }}>
            {translate.get('workout.media.title')}
          </Typography>
          <IconButton aria-label={translate.get('workout.media.download_all')} onClick={media.downloadAll}>
            <DownloadForOfflineOutlined />
          </IconButton>
        </Box>
      )}
      <MediaFailure media={media} />
      <Tiles>
        {attachments.map((attachment) => (
          <div key={attachment.fileId}>
            <AttachmentTile
              attachment={attachment}
              media={media}
              onOpen={() => openWorkoutMedia(navigator, { accountId, keeper, attachment, attachments })}
            />
          </div>
        ))}
      </Tiles>
    </Box>
  )
}

/**
 * `flex: 'none'` keeps the tiles from shrinking, so the row scrolls instead: three tiles take 3 ×
 * 152 + 2 × 10 = 476px.
 */
const Tiles = styled('div')({
  display: 'flex',
  gap: 10,
  overflowX: 'auto',
  paddingBlock: 8,
  scrollbarWidth: 'none',
  '& > div': { flex: 'none', width: 152, height: 116 },
})
