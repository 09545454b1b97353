import ArrowDownwardRounded from '@mui/icons-material/ArrowDownwardRounded'
import ArrowForwardRounded from '@mui/icons-material/ArrowForwardRounded'
import ArrowUpwardRounded from '@mui/icons-material/ArrowUpwardRounded'
import ContentCopyRounded from '@mui/icons-material/ContentCopyRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { Box, Button, ButtonBase, IconButton } from '@mui/material'
import type { MouseEvent } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { moveUnderThumb } from '@/presentation/shared/lists/long_list'
import { WorkoutTag } from '../shared/workout_tag'

interface PartCardProps {
  title: string
  details: readonly string[]
  /** The part's place in the list, from 0. */
  place: number
  isLast: boolean
  canCopy: boolean
  onOpen: () => void
  onEdit: () => void
  onCopy: () => void
  onMove: (by: -1 | 1) => void
  onDelete: () => void
}

/** A session, section or block in a list, with buttons to open, edit, copy, move or delete it. */
export function PartCard({
  title,
  details,
  place,
  isLast,
  canCopy,
  onOpen,
  onEdit,
  onCopy,
  onMove,
  onDelete,
}: PartCardProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const openMenu = async ({ currentTarget }: MouseEvent) => {
    const up = {
      value: () => onMove(-1),
      icon: ArrowUpwardRounded,
      label: 'workout.builder.move_up',
    } as const
    const down = {
      value: () => onMove(1),
      icon: ArrowDownwardRounded,
      label: 'workout.builder.move_down',
    } as const
    const items = [
      { value: onEdit, icon: EditOutlined, label: 'workout.program.edit' } as const,
      ...(canCopy ? [{ value: onCopy, icon: ContentCopyRounded, label: 'menu.copy' } as const] : []),
      ...(place > 0 ? [up] : []),
      ...(isLast ? [] : [down]),
      {
        value: onDelete,
        icon: DeleteOutlineRounded,
        label: 'label.delete',
        isDestructive: true,
      } as const,
    ]
    const act = await showPopupMenu(navigator, {
      anchor: currentTarget,
      label: translate.get('workout.builder.actions'),
      items: items.map((item) => ({ ...item, label: translate.get(item.label) })),
    })
    act?.()
  }
  return (
    <Box sx={({ roles }) => ({ ...cardStyle, backgroundColor: roles.surfaceContainerLow })}>
      <ButtonBase onClick={onOpen} sx={contentStyle}>
        <Box sx={headStyle}>
          <Box sx={({ roles }) => ({ ...numberStyle, backgroundColor: roles.primaryContainer })}>
            {formatNumber(place + 1, translate.language)}
          </Box>
          <WrittenText variant="titleMedium" component="h3" sx={titleStyle}>
            {title}
          </WrittenText>
        </Box>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}>
          {details.map((text, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same text can be there twice
            <WorkoutTag key={at} text={text} />
          ))}
        </Box>
      </ButtonBase>
      <IconButton
        aria-label={translate.get('workout.builder.actions')}
        onClick={openMenu}
        sx={{ position: 'absolute', top: 4, insetInlineEnd: 4 }}
      >
        <MoreVertRounded />
      </IconButton>
      <Box sx={{ display: 'flex', alignItems: 'center', padding: '0 4px 4px' }}>
        <IconButton aria-label={translate.get('menu.copy')} disabled={!canCopy} onClick={onCopy}>
          <ContentCopyRounded sx={{ fontSize: 20 }} />
        </IconButton>
        <MoveButtons isFirst={place === 0} isLast={isLast} onMove={onMove} />
        <Button
          endIcon={<ArrowForwardRounded sx={mirroredIcon} />}
          onClick={onOpen}
          sx={{ flex: 1, justifyContent: 'end' }}
        >
          {translate.get('workout.builder.open')}
        </Button>
      </Box>
    </Box>
  )
}

interface MoveButtonsProps {
  isFirst: boolean
  isLast: boolean
  onMove: (by: -1 | 1) => void
}

/** Moves a part by one place. The list scrolls with it, so that the next tap on the same spot moves it again. */
export function MoveButtons({ isFirst, isLast, onMove }: MoveButtonsProps) {
  const translate = useTranslate()
  return (
    <>
      <IconButton
        aria-label={translate.get('workout.builder.move_up')}
        disabled={isFirst}
        onClick={(tap) => moveUnderThumb(tap, () => onMove(-1))}
      >
        <ArrowUpwardRounded sx={{ fontSize: 20 }} />
      </IconButton>
      <IconButton
        aria-label={translate.get('workout.builder.move_down')}
        disabled={isLast}
        onClick={(tap) => moveUnderThumb(tap, () => onMove(1))}
      >
        <ArrowDownwardRounded sx={{ fontSize: 20 }} />
      </IconButton>
    </>
  )
}

const cardStyle = { position: 'relative', borderRadius: '16px' } as const
const contentStyle = { display: 'block', width: '100%', padding: '12px', borderRadius: '16px' } as const
/** Leaves room for the menu button. */
const headStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  marginBottom: '8px',
  paddingInlineEnd: '36px',
} as const
const titleStyle = { minWidth: 0, overflowWrap: 'anywhere' } as const
const numberStyle = {
  display: 'grid',
  placeItems: 'center',
  flex: 'none',
  width: 34,
  height: 34,
  borderRadius: '50%',
  fontWeight: 600,
} as const
