import ImageRounded from '@mui/icons-material/ImageRounded'
import LocalFireDepartmentRounded from '@mui/icons-material/LocalFireDepartmentRounded'
import TimerOffOutlined from '@mui/icons-material/TimerOffOutlined'
import VideocamRounded from '@mui/icons-material/VideocamRounded'
import { styled } from '@mui/material/styles'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { black, white } from '@/core/theme/colors'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

const media = {
  image: { Icon: ImageRounded, label: 'label.image' },
  video: { Icon: VideocamRounded, label: 'label.chat_video' },
} as const

interface EphemeralRevealOverlayProps {
  medium: keyof typeof media
  /** The length of a video, in seconds. */
  seconds?: number
  onReveal: () => void
}

/** Covers a timed picture or video until the user taps it. If it was received, its time begins then. */
export function EphemeralRevealOverlay({ medium, seconds = 0, onReveal }: EphemeralRevealOverlayProps) {
  const translate = useTranslate()
  const { Icon, label } = media[medium]
  return (
    <Cover ref={useAimedAt()} type="button" onClick={onReveal}>
      <span className="medium">
        <Icon />
        <LocalFireDepartmentRounded className="flame" />
      </span>
      <span>{translate.get(label)}</span>
      {seconds > 0 && <span>{toClockString(seconds, translate.language)}</span>}
    </Cover>
  )
}

/** A placeholder for a timed picture, video or voice that has expired. */
export function ExpiredMediaPlaceholder() {
  const translate = useTranslate()
  return (
    <Gone>
      <TimerOffOutlined />
      {translate.get('label.media_expired')}
    </Gone>
  )
}

const Cover = styled('button')(({ theme }) => ({
  ...theme.typography.labelMedium,
  position: 'absolute',
  inset: 0,
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  gap: 4,
  padding: 0,
  border: 0,
  cursor: 'pointer',
  color: white(1),
  backgroundColor: black(0.35),
  backdropFilter: 'blur(8px)',
  '& .medium': {
    position: 'relative',
    display: 'grid',
    placeItems: 'center',
    width: 52,
    height: 52,
    borderRadius: '50%',
    backgroundColor: black(0.45),
  },
  '& .flame': { position: 'absolute', right: -4, bottom: -4, fontSize: 22, color: '#ffb454' },
  '&:focus-visible': { outline: `2px solid ${white(1)}`, outlineOffset: -4 },
}))

const Gone = styled('span')(({ theme: { roles, typography } }) => ({
  ...typography.labelMedium,
  display: 'flex',
  alignItems: 'center',
  gap: 6,
  padding: '10px 12px',
  color: roles.onSurfaceVariant,
  '& svg': { fontSize: 18 },
}))
