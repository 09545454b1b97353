import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import ExpandMoreRounded from '@mui/icons-material/ExpandMoreRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { Box, ButtonBase, IconButton, Typography } from '@mui/material'
import { type MouseEvent, memo, useEffect, useRef } from 'react'
import { filter } from 'rxjs'
import { WorkoutMediaService } from '@/application/workout/media/workout_media_service'
import { MovementUploads } from '@/application/workout/movements/movement_uploads'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { AttachmentGrid } from '../media/attachment_grid'
import { attachmentTexts } from '../media/attachment_texts'
import { MediaUploadCubit } from '../media/media_upload_cubit'
import { openWorkoutMedia } from '../media/workout_media_page'
import { deleteMovement, renameMovement } from './movement_actions'
import type { MovementLibraryCubit } from './movement_library_cubit'

interface MovementCardProps {
  accountId: string
  /** The sport of the workspace, not a category of movements. */
  categoryId: string
  library: MovementLibraryCubit
  movement: WorkoutMovement
  isOpen: boolean
  onToggle: (movementId: string) => void
}

/** A movement of the library. Unfolds to show its pictures and videos. */
export const MovementCard = memo(function MovementCard({
  accountId,
  categoryId,
  library,
  movement,
  isOpen,
  onToggle,
}: MovementCardProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const keeper = useService(WorkoutMediaService)
  const upload = useMovementUpload(accountId, categoryId, movement)
  const phase = useCubitState(upload, (state) => state?.phase)
  const { movementId, name, attachments } = movement

  const openMenu = async ({ currentTarget }: MouseEvent) => {
    const act = await showPopupMenu(navigator, {
      anchor: currentTarget,
      label: name,
      items: [
        { value: renameMovement, icon: EditOutlined, label: translate.get('workout.program.edit') },
        {
          value: deleteMovement,
          icon: DeleteOutlineRounded,
          label: translate.get('label.delete'),
          isDestructive: true,
        },
      ],
    })
    await act?.({ navigator, translate, library }, movement)
  }
  const files = translate.get('workout.movement.attachment_count', { n: attachments.length })
  return (
    <Box sx={({ roles }) => ({ borderRadius: '12px', backgroundColor: roles.surfaceContainerLow })}>
      <Box sx={{ display: 'flex', alignItems: 'center', paddingInlineEnd: '4px' }}>
        <ButtonBase aria-expanded={isOpen} onClick={() => onToggle(movementId)} sx={headingStyle}>
          <FitnessCenterRounded color="primary" sx={{ fontSize: 20 }} />
          <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
            <WrittenText variant="titleSmall" component="h3">
              {name}
            </WrittenText>
            <Typography variant="bodySmall" component="span">
              {phase ? `${files} · ${translate.get(`workout.media.phase.${phase}`)}` : files}
            </Typography>
          </Box>
          <ExpandMoreRounded
            sx={{ fontSize: 20, rotate: isOpen ? '180deg' : 'none', transition: 'rotate 200ms linear' }}
          />
        </ButtonBase>
        <IconButton aria-label={translate.get('workout.builder.actions')} onClick={openMenu}>
          <MoreVertRounded />
        </IconButton>
      </Box>
      {isOpen && (
        <Box sx={({ roles }) => ({ padding: '12px', borderTop: `1px solid ${roles.outlineVariant}` })}>
          <AttachmentGrid
            accountId={accountId}
            keeper={keeper}
            upload={upload}
            texts={attachmentTexts.movement}
            attachments={attachments}
            onOpen={(attachment) =>
              openWorkoutMedia(navigator, { accountId, keeper, attachment, attachments })
            }
            onSetPrimary={({ id }) => library.setPrimary(movement, id)}
            onDelete={({ id }) => library.deleteAttachment(movement, id)}
          />
        </Box>
      )}
    </Box>
  )
})

/** The upload of a picture or video for the movement. It continues when the card is unmounted. */
function useMovementUpload(accountId: string, categoryId: string, movement: WorkoutMovement) {
  const uploads = useService(MovementUploads)
  const latest = useRef(movement)
  latest.current = movement
  const { movementId } = movement
  const upload = useOwned(
    () =>
      new MediaUploadCubit({
        accountId,
        changes: uploads.changes.pipe(
          filter((change) => change.accountId === accountId && change.movementId === movementId),
        ),
        find: () => uploads.find(accountId, movementId),
        begin: (picked) => {
          const primary = latest.current.attachments.length === 0
          return uploads.begin(accountId, { categoryId, movementId, primary, picked })
        },
        resume: () => uploads.resume(accountId, movementId),
        pause: () => uploads.pause(accountId, movementId),
        discard: () => uploads.discard(accountId, movementId),
      }),
  )
  useNotices(upload)
  useEffect(() => void upload.look(), [upload])
  return upload
}

const headingStyle = {
  flex: 1,
  minWidth: 0,
  display: 'flex',
  gap: '12px',
  minHeight: 56,
  padding: '8px 4px 8px 12px',
  borderRadius: '12px',
} as const
