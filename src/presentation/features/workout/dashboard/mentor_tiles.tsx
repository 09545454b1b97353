/*
 * Draws the tiles that the coach's page places in its panels: sessions of a day, programs to
 * renew, and orders by payment state. Each tile is one large button that formats its own count in
 * the current language and calls `onOpen` without arguments, so the caller decides where a tap
 * leads. The day and payment tiles share a base style and differ in corners and colors. Only the
 * day tile can show that its number is unknown.
 */
import ArrowForwardRounded from '@mui/icons-material/ArrowForwardRounded'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import EventRepeatRounded from '@mui/icons-material/EventRepeatRounded'
import { Box, ButtonBase, LinearProgress, type SvgIcon, Typography } from '@mui/material'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { ScaleDown } from '@/presentation/shared/layout/scale_down'

interface TrainingDayTileProps {
  title: string
  /** Null if the number is not known. */
  sessions: number | null
  /**
   * Has no effect on the tile while `sessions` is null, so the caller may pass an old number then.
   */
  completed: number
  /**
   * Swaps the whole color pair, the background and what lies on it, so the progress bar has to
   * follow as well.
   */
  isHighlighted?: boolean
  onOpen: () => void
}

/** The number of sessions on a day, and how many of them are done. */
export function TrainingDayTile({
  title,
  sessions,
  completed,
  isHighlighted = false,
  onOpen,
}: TrainingDayTileProps) {
  const translate = useTranslate()
  // An unknown day gets no summary, since a completed count next to the dash would describe
  // another day. A day with 0 sessions is known and still gets one.
  const summary =
    sessions === null ? '' : translate.get('workout.dashboard.completed_summary', { count: completed })
  // Null and 0 both lead to a share of 0, which avoids a division by zero. The upper limit keeps
  // the bar within its range of 0 to 100: 3 of 4 gives 75, while 5 of 4 would give 125 and is cut
  // to 100.
  const share = sessions ? Math.min(1, completed / sessions) : 0
  // The texts are rendered as spans because a button may not contain paragraphs or blocks. The
  // automatic top margin pushes the number and the bar to the bottom when the grid stretches the
  // tile to the height of its neighbor, so they stay level if one title needs more lines.
  return (
    <ButtonBase
      onClick={onOpen}
      sx={({ roles }) => ({
        ...tileStyle,
        borderRadius: '16px',
        color: isHighlighted ? roles.onPrimary : roles.onSurface,
        backgroundColor: isHighlighted ? roles.primary : roles.surfaceContainerLow,
      })}
    >
      <Typography variant="labelLarge" component="span" sx={{ color: 'inherit' }}>
        {title}
      </Typography>
      <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: '8px', marginTop: 'auto' }}>
        <Typography variant="headlineLarge" component="span" sx={{ color: 'inherit', fontWeight: 800 }}>
          <ScaleDown>
            {sessions === null ? '—' : formatNumber(sessions, translate.language, { grouped: true })}
          </ScaleDown>
        </Typography>
        <ArrowForwardRounded sx={[mirroredIcon, { fontSize: 18 }]} />
      </Box>
      <LinearProgress
        variant="determinate"
        value={share * 100}
        aria-label={summary || title}
        sx={({ roles }) => ({
          height: 5,
          borderRadius: '4px',
          backgroundColor: withAlpha(isHighlighted ? roles.onPrimary : roles.onSurface, 0.14),
          '& .MuiLinearProgress-bar': { backgroundColor: isHighlighted ? roles.onPrimary : roles.primary },
        })}
      />
      <Typography variant="labelSmall" component="span" sx={{ color: 'inherit' }}>
        {summary}
      </Typography>
    </ButtonBase>
  )
}

/** Programs that end soon. */
export function RenewalsTile({ count, onOpen }: { count: number; onOpen: () => void }) {
  const translate = useTranslate()
  // The middle column takes the free space and may shrink below the width of its text, so a long
  // translation wraps instead of pushing the count and the arrow out. A count of 0 is shown like
  // any other.
  return (
    <ButtonBase
      onClick={onOpen}
      sx={({ roles }) => ({
        display: 'flex',
        gap: '12px',
        width: '100%',
        padding: '12px',
        borderRadius: '16px',
        textAlign: 'left',
        backgroundColor: withAlpha(roles.tertiaryContainer, 0.4),
      })}
    >
      <EventRepeatRounded sx={({ roles }) => ({ color: roles.tertiary })} />
      <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="titleSmall" component="span" sx={{ display: 'block', fontWeight: 700 }}>
          {translate.get('workout.dashboard.expiring')}
        </Typography>
        <Typography variant="bodySmall" component="span">
          {translate.get('workout.dashboard.renewal_window')}
        </Typography>
      </Box>
      <Typography variant="headlineSmall" component="span" sx={{ fontWeight: 700 }}>
        {formatNumber(count, translate.language, { grouped: true })}
      </Typography>
      <ChevronRightRounded sx={mirroredIcon} />
    </ButtonBase>
  )
}

interface PaymentTileProps {
  icon: typeof SvgIcon
  count: number
  label: string
  /** Highlights the tile, because somebody has to act. */
  isAlert?: boolean
  onOpen: () => void
}

/**
 * The caller decides what counts as an alert; the tile does not derive it from the count.
 */
export function PaymentTile({ icon: Icon, count, label, isAlert = false, onOpen }: PaymentTileProps) {
  const translate = useTranslate()
  // An alert changes the background and the color of the icon row. The number inherits that color,
  // while the label below keeps its usual one.
  return (
    <ButtonBase
      onClick={onOpen}
      sx={({ roles }) => ({
        ...tileStyle,
        borderRadius: '12px',
        backgroundColor: isAlert ? withAlpha(roles.errorContainer, 0.25) : roles.surfaceContainerLow,
      })}
    >
      <Box
        component="span"
        sx={({ roles }) => ({
          display: 'flex',
          alignItems: 'center',
          gap: '8px',
          color: isAlert ? roles.error : roles.primary,
        })}
      >
        <Icon sx={{ fontSize: 18 }} />
        <Typography variant="titleLarge" component="span" sx={{ color: 'inherit', fontWeight: 700 }}>
          {formatNumber(count, translate.language, { grouped: true })}
        </Typography>
      </Box>
      <Typography variant="labelMedium" component="span">
        {label}
      </Typography>
    </ButtonBase>
  )
}

/**
 * Spread before the tile's own properties, so these can override it. ButtonBase centers its
 * content by default, so the direction, alignment and text alignment all have to be set here to
 * get a column that starts at the top left.
 */
const tileStyle = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'stretch',
  justifyContent: 'start',
  gap: '8px',
  minWidth: 0,
  padding: '12px',
  textAlign: 'left',
} as const
