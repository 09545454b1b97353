import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import KeyboardArrowLeftRounded from '@mui/icons-material/KeyboardArrowLeftRounded'
import KeyboardArrowUpRounded from '@mui/icons-material/KeyboardArrowUpRounded'
import LockOpenRounded from '@mui/icons-material/LockOpenRounded'
import LockRounded from '@mui/icons-material/LockRounded'
import { Box, ButtonBase } from '@mui/material'
import { keyframes, type Theme } from '@mui/material/styles'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { shadow } from '@/core/theme/elevation'

const nudgeLeft = keyframes`50% { translate: -4px 0 }`
const nudgeUp = keyframes`50% { translate: 0 -4px }`

/** Shows that sliding to the left cancels the recording. A tap on this indicator also cancels a locked recording. */
export function CancelIndicator({ onCancel }: { onCancel: () => void }) {
  const translate = useTranslate()
  return (
    <ButtonBase
      aria-label={translate.get('label.cancel')}
      onClick={onCancel}
      sx={(theme) => ({
        ...pillStyle(theme),
        right: 'calc(75px + min(var(--away), 40) * 1px)',
        top: 'calc(50% - 20px)',
        width: 56,
        height: 40,
        '& .content': { opacity: 'calc(0.5 + min(var(--away) / 80, 0.5))' },
        '[data-stage="locked"] > & .content': { opacity: 1 },
        '[data-stage="held"] > & .content': { animation: `${nudgeLeft} 1200ms linear infinite` },
        '& .leaning': { display: 'none' },
        '[data-leaning="cancel"] > &': {
          color: theme.roles.error,
          borderColor: withAlpha(theme.roles.error, 0.5),
          backgroundColor: withAlpha(theme.roles.error, 0.15),
          '& .leaning': { display: 'block' },
          '& .idle': { display: 'none' },
        },
      })}
    >
      <Box className="content" sx={{ display: 'flex', alignItems: 'center', gap: '2px' }}>
        <KeyboardArrowLeftRounded className="idle" sx={{ fontSize: 20 }} />
        <DeleteOutlineRounded className="leaning" sx={{ fontSize: 20 }} />
        <CloseRounded sx={{ fontSize: 16 }} />
      </Box>
    </ButtonBase>
  )
}

/** The lock above the microphone. Sliding up to it lets the recording go on without the finger. */
export function LockIndicator({ isLocked }: { isLocked: boolean }) {
  return (
    <Box
      aria-hidden
      data-locked={isLocked}
      sx={(theme) => {
        const closed = {
          color: theme.roles.primary,
          borderColor: withAlpha(theme.roles.primary, 0.5),
          '& .closed': { display: 'block' },
          '& .open': { display: 'none' },
        }
        return {
          ...pillStyle(theme),
          right: 16,
          bottom: 'calc(70px + min(var(--up), 40) * 1px)',
          flexDirection: 'column',
          gap: '4px',
          width: 40,
          height: 56,
          boxShadow: shadow(2),
          '& .open': { opacity: 'calc(0.5 + min(var(--up) / 80, 0.5))' },
          '[data-stage="held"] > &': { animation: `${nudgeUp} 1200ms linear infinite` },
          '& .closed': { display: 'none' },
          '[data-leaning="lock"] > &': closed,
          '&[data-locked="true"]': closed,
        }
      }}
    >
      <LockOpenRounded className="open" sx={{ fontSize: 20 }} />
      <KeyboardArrowUpRounded className="open" sx={{ fontSize: 16 }} />
      <LockRounded className="closed" sx={{ fontSize: 20 }} />
      <CheckRounded className="closed" sx={{ fontSize: 16 }} />
    </Box>
  )
}

const pillStyle = ({ roles }: Theme) =>
  ({
    position: 'absolute',
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'center',
    border: `1px solid ${withAlpha(roles.outline, 0.3)}`,
    borderRadius: '20px',
    backgroundColor: roles.surfaceContainerHighest,
    color: roles.onSurfaceVariant,
  }) as const
