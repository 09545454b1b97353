import AddPhotoAlternateOutlined from '@mui/icons-material/AddPhotoAlternateOutlined'
import AddRounded from '@mui/icons-material/AddRounded'
import CloudUploadOutlined from '@mui/icons-material/CloudUploadOutlined'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import PermMediaOutlined from '@mui/icons-material/PermMediaOutlined'
import StarOutlineRounded from '@mui/icons-material/StarOutlineRounded'
import StarRounded from '@mui/icons-material/StarRounded'
import { Box, Button, IconButton, Typography } from '@mui/material'
import { styled } from '@mui/material/styles'
import { type MouseEvent, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { black, white } from '@/core/theme/colors'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { pickFile } from '@/platform/files/pick_file'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { MediaAttachmentKindSheet } from '@/presentation/shared/media/media_attachment_kind_sheet'
import type { FileOnItsWay } from '@/presentation/shared/media/media_transfer_overlay'
import type { AttachmentTexts } from './attachment_texts'
import { MediaFailure } from './media_failure'
import { AttachmentTile, MediaTile } from './media_tile'
import { isHalted, type MediaUploadCubit, type ShownUpload } from './media_upload_cubit'
import { isKnownType, useWorkoutMedia } from './use_workout_media'
import type { WorkoutMediaKeeper } from './workout_media_cubit'

interface AttachmentGridProps {
  accountId: string
  keeper: WorkoutMediaKeeper
  upload: MediaUploadCubit
  texts: AttachmentTexts
  attachments: readonly WorkoutMediaAttachment[]
  /** The number of all files, if `attachments` has only a part of them. */
  count?: number
  /** Nothing can be added or deleted at the moment. */
  isBusy?: boolean
  onOpen: (attachment: WorkoutMediaAttachment) => void
  /** Only for movements, which have a main picture or video. */
  onSetPrimary?: (attachment: WorkoutMediaAttachment) => void
  onDelete: (attachment: WorkoutMediaAttachment) => void
}

/** The pictures and videos of a movement or a measurement, for users who may change them. */
export function AttachmentGrid({
  accountId,
  keeper,
  upload,
  texts,
  attachments,
  count,
  isBusy = false,
  onOpen,
  onSetPrimary,
  onDelete,
}: AttachmentGridProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const shown = useMemo(() => attachments.filter(isKnownType), [attachments])
  const media = useWorkoutMedia({ accountId, keeper, attachments: shown })
  const pending = useCubitState(upload)
  const canAdd = !pending && !isBusy

  const add = async () => {
    const fileType = await MediaAttachmentKindSheet.show(navigator, texts.kinds)
    const file = fileType && (await pickFile(`${fileType}/*`))
    if (file) await upload.send({ file, fileType })
  }
  const remove = async (attachment: WorkoutMediaAttachment) => {
    if (await ConfirmationDialog.show(navigator, texts.deletion)) onDelete(attachment)
  }
  const openMenu = async (attachment: WorkoutMediaAttachment, { currentTarget }: MouseEvent) => {
    const canBePrimary = onSetPrimary && !attachment.isPrimary
    const act = await showPopupMenu(navigator, {
      anchor: currentTarget,
      label: translate.get('workout.movement.attachment_actions'),
      items: [
        ...(canBePrimary
          ? [
              {
                value: onSetPrimary,
                icon: StarOutlineRounded,
                label: translate.get('workout.movement.set_primary'),
              },
            ]
          : []),
        {
          value: remove,
          icon: DeleteOutlineRounded,
          label: translate.get('label.delete'),
          isDestructive: true,
        },
      ],
    })
    act?.(attachment)
  }

  if (shown.length === 0 && !pending) {
    return (
      <EmptyGrid>
        <CloudUploadOutlined color="primary" sx={{ fontSize: 36 }} />
        <Typography variant="bodyMedium">{translate.get(texts.empty)}</Typography>
        <Button variant="filled" startIcon={<AddRounded />} disabled={!canAdd} onClick={add}>
          {translate.get(texts.kinds.title)}
        </Button>
      </EmptyGrid>
    )
  }
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', marginBottom: '8px' }}>
        <PermMediaOutlined color="primary" sx={{ fontSize: 20 }} />
        <Typography variant="titleSmall" component="h3" sx={{ flex: 1 }}>
          {translate.get(texts.count, { n: count ?? shown.length })}
        </Typography>
        <IconButton aria-label={translate.get(texts.kinds.title)} disabled={!canAdd} onClick={add}>
          <AddPhotoAlternateOutlined />
        </IconButton>
      </Box>
      <MediaFailure media={media} />
      <Grid>
        {shown.map((attachment) => (
          <div key={attachment.id}>
            <AttachmentTile attachment={attachment} media={media} onOpen={onOpen}>
              {onSetPrimary && attachment.isPrimary && (
                <StarRounded
                  className="primary"
                  titleAccess={translate.get('workout.movement.primary_attachment')}
                />
              )}
              <IconButton
                className="corner"
                aria-label={translate.get('workout.movement.attachment_actions')}
                disabled={isBusy}
                onClick={(event) => openMenu(attachment, event)}
              >
                <MoreVertRounded />
              </IconButton>
            </AttachmentTile>
          </div>
        ))}
        {pending && (
          <div>
            <UploadTile pending={pending} upload={upload} />
          </div>
        )}
      </Grid>
    </>
  )
}

function UploadTile({ pending, upload }: { pending: ShownUpload; upload: MediaUploadCubit }) {
  const translate = useTranslate()
  const aimed = useAimedAt()
  return (
    <MediaTile
      isVideo={pending.fileType === 'video'}
      picture={pending.picture}
      blurHash={pending.blurHash}
      file={uploadOf(pending)}
      onStart={upload.resume}
      onCancel={upload.pause}
      name={pending.name}
    >
      {isHalted(pending) && (
        <IconButton
          ref={aimed}
          className="corner"
          aria-label={translate.get('label.delete')}
          onClick={upload.discard}
        >
          <DeleteOutlineRounded />
        </IconButton>
      )}
    </MediaTile>
  )
}

function uploadOf(upload: ShownUpload): FileOnItsWay {
  const { phase, fileType, progress, size } = upload
  const stage =
    phase === 'uploading' ? phase : phase === 'processing' && fileType === 'video' ? 'encoding' : 'preparing'
  return {
    status: isHalted(upload) ? 'stopped' : 'moving',
    phase: { stage, fraction: progress ?? undefined },
    isHere: true,
    size,
  }
}

/** Two to four tiles in a row. */
const Grid = styled('div')({
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(max(25% - 6px, min(160px, 50% - 4px)), 1fr))',
  gap: 8,
  '& > div': { aspectRatio: 1.15 },
  '& .corner': {
    position: 'absolute',
    top: 0,
    insetInlineEnd: 0,
    color: white(1),
    // The shadow keeps the icon visible on pictures of any colour.
    '& svg': { filter: `drop-shadow(0 0 2px ${black(0.8)})` },
  },
  '& .primary': {
    position: 'absolute',
    top: 8,
    insetInlineStart: 8,
    padding: 4,
    boxSizing: 'content-box',
    fontSize: 14,
    borderRadius: '50%',
    color: black(1),
    backgroundColor: '#ffc107',
  },
})

const EmptyGrid = styled('div')(({ theme: { roles } }) => ({
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  gap: 8,
  padding: 16,
  border: `1px solid ${roles.outlineVariant}`,
  borderRadius: 20,
  textAlign: 'center',
}))
