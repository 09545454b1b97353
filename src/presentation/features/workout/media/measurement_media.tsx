import ExpandMoreRounded from '@mui/icons-material/ExpandMoreRounded'
import { Button, Stack } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import type { Route } from '@/platform/navigation/navigator'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { AttachmentGrid } from './attachment_grid'
import { attachmentTexts } from './attachment_texts'
import type { MeasurementMediaCubit } from './measurement_media_cubit'
import { isHalted, type MediaUploadCubit } from './media_upload_cubit'
import { openWorkoutMedia } from './workout_media_page'

export interface MeasurementMediaProps {
  accountId: string
  createMedia: () => MeasurementMediaCubit
  createUpload: () => MediaUploadCubit
  /** Called with the number of files each time that the list has loaded. */
  onCount: (count: number) => void
  /** Tells whether a file is being sent or deleted. Meanwhile, the measurement itself must not be deleted. */
  onBusy: (isBusy: boolean) => void
}

/**
 * The photos and videos of a measurement, as a part of another page. When this view is unmounted, a running upload
 * pauses. The user can continue it the next time.
 */
export function MeasurementMedia({
  accountId,
  createMedia,
  createUpload,
  onCount,
  onBusy,
}: MeasurementMediaProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const media = useOwned(createMedia)
  const upload = useOwned(createUpload)
  const { items, loading, failure, hasMore } = useCubitState(media)
  const pending = useCubitState(upload)
  const isSending = pending !== null && !isHalted(pending)
  const [isDeleting, setDeleting] = useState(false)
  const isBusy = isSending || isDeleting
  useNotices(upload)
  useEffect(() => {
    void media.load()
    void upload.look()
  }, [media, upload])

  const hear = useRef({ onCount, onBusy })
  hear.current = { onCount, onBusy }
  const count = loading || failure ? null : media.totalCount
  useEffect(() => {
    if (count !== null) hear.current.onCount(count)
  }, [count])
  useEffect(() => hear.current.onBusy(isBusy), [isBusy])

  // The viewer shows files from this view's `keeper`, so it has to close together with this view.
  const viewer = useRef<Route>(null)
  useEffect(
    () => () => {
      if (viewer.current) navigator.close(viewer.current)
    },
    [navigator],
  )
  const open = (attachment: WorkoutMediaAttachment) => {
    viewer.current = openWorkoutMedia(navigator, {
      accountId,
      keeper: media.keeper,
      attachment,
      attachments: items,
    })
  }
  const remove = async (attachment: WorkoutMediaAttachment) => {
    setDeleting(true)
    const deleted = await media.delete(attachment)
    setDeleting(false)
    if (!deleted.ok) SnackBarHelper.show(translate.explain(deleted.failure), { type: 'error' })
  }

  if (loading === 'first') return <WorkoutSectionSkeleton cards={1} />
  return (
    <Stack spacing="8px">
      {(items.length > 0 || pending || !failure) && (
        <AttachmentGrid
          accountId={accountId}
          keeper={media.keeper}
          upload={upload}
          texts={attachmentTexts.measurement}
          attachments={items}
          count={media.totalCount}
          isBusy={isBusy || loading !== null || failure !== null}
          onOpen={open}
          onDelete={remove}
        />
      )}
      {failure && <AppRetryFeedback message={translate.explain(failure)} onRetry={media.retry} />}
      {hasMore && !failure && (
        <Button startIcon={<ExpandMoreRounded />} disabled={loading !== null} onClick={media.loadMore}>
          {translate.get('label.load_more')}
        </Button>
      )}
    </Stack>
  )
}
