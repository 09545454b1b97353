import ArrowBackRounded from '@mui/icons-material/ArrowBackRounded'
import ArrowForwardRounded from '@mui/icons-material/ArrowForwardRounded'
import { Box, Button, type SvgIcon } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { doubleTap } from '@/platform/taps/pauses'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { lowScreen } from '@/presentation/shared/layout/low_screen'
import { textScale } from '@/presentation/shared/layout/text_scale'

interface FormActionBarProps {
  /** A button without an action is disabled. */
  onPrimary?: () => void
  onSecondary?: () => void
  /** "Save" by default. */
  primaryLabel?: string
  /** Needed if several steps have the same primary label. Otherwise a double tap could confirm two of them. */
  step?: string | number
  /** "Back" by default. */
  secondaryLabel?: string
  /** An arrow by default. */
  primaryIcon?: typeof SvgIcon
  /** An arrow that points back by default. */
  secondaryIcon?: typeof SvgIcon
  /** Makes the secondary button the larger one. */
  wideSecondary?: boolean
  /** The arrow of the primary button points back, because the button leads out of what was opened. */
  leadsBack?: boolean
  busy?: boolean
  /** Stacks the buttons whenever the bar is narrow, not only if the font is also large. */
  stackWhenNarrow?: boolean
  showSecondary?: boolean
  /** The largest width of the bar, in pixels. */
  width?: number
  /** The space beside the buttons, in pixels. */
  margin?: number
  /** Renders something around the primary button. */
  primaryWrapper?: (button: ReactNode) => ReactNode
}

const narrow = '@container (width < 420px)'
const stacked = { flexDirection: 'column-reverse', gap: '8px' }
/** A multiple of the usual font size. Above it, the labels of two buttons do not fit side by side in a narrow bar. */
const largeText = 18 / 14

/** The buttons at the foot of a form, or of another page or sheet. */
export function FormActionBar({
  onPrimary,
  onSecondary,
  primaryLabel,
  step,
  secondaryLabel,
  primaryIcon,
  secondaryIcon: SecondaryIcon,
  wideSecondary = false,
  leadsBack = false,
  busy = false,
  stackWhenNarrow = false,
  showSecondary = true,
  width = 880,
  margin = 16,
  primaryWrapper = (button) => button,
}: FormActionBarProps) {
  const translate = useTranslate()
  const label = primaryLabel ?? translate.get('label.save')
  // For a moment after a new step has appeared, the button ignores taps. With the default arrow, that time is shorter,
  // because the button then only turns pages.
  const aimed = useAimedAt(`${label} ${step ?? ''}`, primaryIcon ? undefined : doubleTap)
  const mayStack = stackWhenNarrow || textScale() > largeText
  const primary = (
    <Button
      variant="filled"
      fullWidth
      ref={aimed}
      disabled={busy || !onPrimary}
      startIcon={
        <BusyIcon icon={primaryIcon ?? (leadsBack ? ArrowBackRounded : ArrowForwardRounded)} isBusy={busy} />
      }
      onClick={onPrimary}
      sx={primaryIcon ? undefined : { '& .MuiButton-startIcon': mirroredIcon }}
    >
      {label}
    </Button>
  )
  return (
    <Box
      sx={{
        width: '100%',
        maxWidth: width,
        marginInline: 'auto',
        padding: '16px',
        paddingLeft: `max(${margin}px, env(safe-area-inset-left))`,
        paddingRight: `max(${margin}px, env(safe-area-inset-right))`,
        paddingBottom: 'max(16px, env(safe-area-inset-bottom))',
      }}
    >
      <Box sx={{ containerType: 'inline-size' }}>
        <Box
          sx={{ display: 'flex', gap: '12px', [lowScreen]: stacked, ...(mayStack && { [narrow]: stacked }) }}
        >
          {showSecondary && (
            <Box sx={{ display: 'grid', flex: wideSecondary ? '2 1 0' : '1 1 0', minWidth: 0 }}>
              <Button
                variant="outlined"
                fullWidth
                disabled={busy || !onSecondary}
                startIcon={SecondaryIcon ? <SecondaryIcon /> : <ArrowBackRounded sx={mirroredIcon} />}
                onClick={onSecondary}
              >
                {secondaryLabel ?? translate.get('label.back')}
              </Button>
            </Box>
          )}
          <Box sx={{ display: 'grid', flex: wideSecondary ? '1 1 0' : '2 1 0', minWidth: 0 }}>
            {primaryWrapper(primary)}
          </Box>
        </Box>
      </Box>
    </Box>
  )
}
