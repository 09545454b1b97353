/*
 * Draws one explanation of the tour as a fixed box with a tail, at a place computed beforehand.
 * The outer box sets the position and shares two colours as CSS variables; the inner one limits
 * the height, orders tail and body by side, and plays the entry animation. The component keeps no
 * state of its own: text, step and error come from the caller, which learns of taps through the
 * callbacks.
 */
import AutoAwesomeRounded from '@mui/icons-material/AutoAwesomeRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import { Box, Button, IconButton, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { black, withAlpha } from '@/core/theme/colors'
import { type BubblePlace, drawTail, tailLength } from './bubble_place'

interface GuideBubbleProps {
  /**
   * In viewport pixels. For a bubble above its control, `edge` is the bottom, so the box is
   * translated by -100% of its own height, which therefore need not be known.
   */
  place: BubblePlace
  text: string
  /** Counted from 0. */
  step: number
  /**
   * Has to be the full length of the guide: with 3 steps, `step` 2 is shown as 3 and gives the
   * button its closing label instead of "Next".
   */
  stepCount: number
  /** Why the user's progress could not be saved. */
  errorText?: string
  onNext: () => void
  onClose: () => void
  /**
   * Offered only together with `errorText`; the button for the next step stays beside it.
   */
  onRetry: () => void
}

/** Explains the control at which its tail points. */
export function GuideBubble({
  place,
  text,
  step,
  stepCount,
  errorText,
  onNext,
  onClose,
  onRetry,
}: GuideBubbleProps) {
  const translate = useTranslate()
  const { side, left, width, edge, maxHeight, tip } = place
  return (
    <Box
      // The position was measured on the screen, so it is set with `style`: in Persian, `sx` would mirror it.
      style={{ left, width, top: edge, translate: side === 'above' ? '0 -100%' : undefined }}
      sx={({ roles }) => ({
        position: 'fixed',
        color: roles.onSecondaryContainer,
        '--fill': roles.secondaryContainer,
        '--line': withAlpha(roles.outlineVariant, 0.5),
      })}
    >
      <Box
        style={{ maxHeight, transformOrigin: `${tip}px ${side === 'below' ? 'top' : 'bottom'}` }}
        data-side={side}
        sx={bubbleStyle}
      >
        <svg aria-hidden width={width} height={tailLength + 2}>
          <path d={drawTail(place)} />
        </svg>
        <Box className="body">
          <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
            <AutoAwesomeRounded sx={{ fontSize: 18 }} />
            <Typography variant="labelMedium" component="span" sx={{ flex: 1 }}>
              {translate.get('guide.step', { step: step + 1, total: stepCount })}
            </Typography>
            <IconButton color="inherit" aria-label={translate.get('guide.close')} onClick={onClose}>
              <CloseRounded sx={{ fontSize: 18 }} />
            </IconButton>
          </Box>
          <Typography
            variant="bodyMedium"
            sx={{ minHeight: '1lh', overflowY: 'auto', lineHeight: 1.5, marginInlineEnd: '10px' }}
          >
            {text}
          </Typography>
          {errorText && (
            <Typography variant="bodySmall" color="error">
              {errorText}
            </Typography>
          )}
          <Box sx={{ display: 'flex', justifyContent: 'end', gap: '8px' }}>
            {errorText && (
              <Button color="inherit" onClick={onRetry}>
                {translate.get('label.try_again')}
              </Button>
            )}
            <Button color="inherit" onClick={onNext}>
              {translate.get(step + 1 === stepCount ? 'guide.understood' : 'label.next')}
            </Button>
          </Box>
        </Box>
      </Box>
    </Box>
  )
}

/**
 * The body may shrink below its content because of `minHeight: 0`, so under a small `maxHeight`
 * the text scrolls while the buttons keep their place. Above a control, the reversed column puts
 * the tail under the body and the negative scale flips it, since `drawTail` draws only upward
 * tails. The keyframes name just a start, so the animation ends at the element's own opacity and
 * scale. `pointerEvents` is set because the layer around the bubble turns them off.
 */
const bubbleStyle = {
  display: 'flex',
  flexDirection: 'column',
  filter: `drop-shadow(0 3px 4px ${black(0.18)})`,
  '&[data-side="above"]': { flexDirection: 'column-reverse', '& > svg': { scale: '1 -1' } },
  '@media (prefers-reduced-motion: no-preference)': {
    animation: 'guide-bubble 230ms cubic-bezier(0.34, 1.56, 0.64, 1)',
  },
  '@keyframes guide-bubble': { from: { opacity: 0, scale: '0.96' } },
  // The tail overlaps the body, because the body's border would otherwise separate the two.
  '& > svg': {
    flexShrink: 0,
    zIndex: 1,
    marginBlock: '0 -2px',
    fill: 'var(--fill)',
    stroke: 'var(--line)',
    strokeLinejoin: 'round',
  },
  '&[data-side="above"] > svg': { marginBlock: '-2px 0' },
  '& > .body': {
    display: 'flex',
    flexDirection: 'column',
    minHeight: 0,
    pointerEvents: 'auto',
    padding: '4px 6px 6px 16px',
    border: '1px solid var(--line)',
    borderRadius: '20px',
    backgroundColor: 'var(--fill)',
  },
} as const
