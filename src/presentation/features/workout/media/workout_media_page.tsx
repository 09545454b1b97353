import { Box } from '@mui/material'
import { useEffect, useState } from 'react'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import type { AppNavigator, Route } from '@/platform/navigation/navigator'
import { useCubitState } from '@/platform/state_holders/hooks'
import { BlackPage } from '@/presentation/shared/media/black_page'
import { FullScreenImageGallery } from '@/presentation/shared/media/full_screen_image_gallery'
import { FullScreenVideoPlayer } from '@/presentation/shared/media/full_screen_video_player'
import { MediaTransferOverlay } from '@/presentation/shared/media/media_transfer_overlay'
import { SecureImage } from '@/presentation/shared/media/secure_image'
import { MediaFailure } from './media_failure'
import { downloadOf } from './media_tile'
import { useWorkoutMedia } from './use_workout_media'
import type { WorkoutMediaCubit, WorkoutMediaKeeper } from './workout_media_cubit'

interface WorkoutMediaPageProps {
  accountId: string
  keeper: WorkoutMediaKeeper
  /** The file to begin with. */
  attachment: WorkoutMediaAttachment
  /** All files that were shown together with `attachment`. The user can swipe from one picture to the next. */
  attachments: readonly WorkoutMediaAttachment[]
}

/** Shows a video, or pictures to swipe through. Missing files are downloaded when they come into sight. */
function WorkoutMediaPage({ accountId, keeper, attachment, attachments }: WorkoutMediaPageProps) {
  const isVideo = attachment.fileType === 'video'
  const [shown] = useState(() =>
    isVideo ? [attachment] : attachments.filter(({ fileType }) => fileType === 'image'),
  )
  const media = useWorkoutMedia({ accountId, keeper, attachments: shown })
  return isVideo ? (
    <Video video={attachment} media={media} />
  ) : (
    <Pictures pictures={shown} first={attachment} media={media} />
  )
}

/** Returns the route, for callers that have to close the page. */
export const openWorkoutMedia = (navigator: AppNavigator, page: WorkoutMediaPageProps): Route =>
  navigator.open(() => <WorkoutMediaPage {...page} />) as Route

interface VideoProps {
  video: WorkoutMediaAttachment
  media: WorkoutMediaCubit
}

function Video({ video, media }: VideoProps) {
  const path = useCubitState(media, ({ files }) => files.get(video.fileId)?.localPath)
  useEffect(() => void media.ensure(video), [media, video])
  if (path)
    return <FullScreenVideoPlayer video={{ path, fileKey: null }} title={video.displayName} isScoped />
  return (
    <BlackPage title={video.displayName}>
      <OnItsWay attachment={video} media={media} />
    </BlackPage>
  )
}

interface PicturesProps {
  pictures: readonly WorkoutMediaAttachment[]
  first: WorkoutMediaAttachment
  media: WorkoutMediaCubit
}

function Pictures({ pictures, first, media }: PicturesProps) {
  const begin = pictures.find(({ id }) => id === first.id) ?? pictures[0] ?? first
  const follow = (id: number | string) => {
    const picture = pictures.find((one) => one.id === id)
    if (picture) void media.ensure(picture)
  }
  const items = pictures.map((picture) => {
    const { id, width, height } = picture
    return { id, width, height, view: <OnItsWay attachment={picture} media={media} /> }
  })
  return <FullScreenImageGallery items={items} initialId={begin.id} onShown={follow} />
}

/** The picture of a file. Until it can be seen, shows the progress of the download, or why it has failed. */
function OnItsWay({ attachment, media }: { attachment: WorkoutMediaAttachment; media: WorkoutMediaCubit }) {
  const file = useCubitState(media, ({ files }) => files.get(attachment.fileId))
  const isVideo = attachment.fileType === 'video'
  return (
    <>
      <SecureImage
        path={(isVideo ? file?.previewPath : file?.localPath) ?? null}
        blurHash={attachment.blurHash}
        fit="contain"
      />
      {file && (
        <MediaTransferOverlay
          file={downloadOf(file)}
          onStart={() => media.download(attachment)}
          onCancel={() => media.cancel(attachment)}
        />
      )}
      {!file?.localPath && (
        <Box sx={{ position: 'absolute', insetInline: 16, bottom: 24, textAlign: 'center' }}>
          <MediaFailure media={media} color="inherit" />
        </Box>
      )}
    </>
  )
}
