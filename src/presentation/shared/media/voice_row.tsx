import { styled } from '@mui/material/styles'
import type { ReactNode, Ref } from 'react'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'

interface VoiceRowProps {
  /** A `VoiceRowButton`, or what takes its place. */
  button: ReactNode
  left?: string
  right?: string
  /** Highlights the left text. */
  isActive?: boolean
  /** The waveform, or a text in its place. */
  children: ReactNode
}

/** The layout of a voice message, from its transfer to its playback. */
export function VoiceRow({ button, left = '', right = '', isActive = false, children }: VoiceRowProps) {
  return (
    <LeftToRight>
      <Row>
        {button}
        <span className="time" data-active={isActive}>
          <SteadyNumbers text={left} />
        </span>
        <div className="middle">{children}</div>
        <span className="time">
          <SteadyNumbers text={right} />
        </span>
      </Row>
    </LeftToRight>
  )
}

interface VoiceRowButtonProps {
  ref?: Ref<HTMLButtonElement>
  label: string
  icon: ReactNode
  onTap: () => void
}

export function VoiceRowButton({ ref, label, icon, onTap }: VoiceRowButtonProps) {
  return (
    <button ref={ref} type="button" className="voice-button" aria-label={label} onClick={onTap}>
      {icon}
    </button>
  )
}

const Row = styled('div')(({ theme: { roles, typography } }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: 6,
  minWidth: 0,
  '.voice-button': {
    flex: 'none',
    display: 'grid',
    placeItems: 'center',
    width: 40,
    height: 40,
    padding: 0,
    border: 0,
    borderRadius: '50%',
    cursor: 'pointer',
    color: roles.onPrimary,
    backgroundColor: roles.primary,
    '& svg': { fontSize: 26 },
    '&:focus-visible': { outline: `2px solid ${roles.primary}`, outlineOffset: 2 },
  },
  '.time': {
    ...typography.labelSmall,
    flex: 'none',
    minWidth: 34,
    textAlign: 'center',
    '&[data-active="true"]': { color: roles.primary, fontWeight: 700 },
  },
  '.middle': { position: 'relative', flex: 1, minWidth: 0 },
  '.waveform': {
    position: 'relative',
    height: 28,
    overflow: 'hidden',
    '& svg': { position: 'absolute', left: 0, top: 0, opacity: 0.28 },
    '& path': { stroke: 'currentColor', strokeWidth: 2.5, strokeLinecap: 'round' },
    // Progress is updated four times a second. The transition makes it continuous.
    '& .heard': { opacity: 1, color: roles.primary, transition: 'clip-path 260ms linear' },
  },
  // The slider is invisible: the waveform shows the position.
  'input[type="range"]': {
    position: 'absolute',
    inset: '-6px 0',
    width: '100%',
    height: 40,
    margin: 0,
    opacity: 0,
    cursor: 'pointer',
  },
  'input:focus-visible + *, .waveform:has(+ input:focus-visible)': {
    outline: `2px solid ${roles.primary}`,
    outlineOffset: 2,
    borderRadius: 4,
  },
}))
