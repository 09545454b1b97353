/*
 * Renders the live connection of one account as an icon with a text, and offers a retry button
 * once the state is `retryExhausted`. `useGateState` reads the state inside `AccountContext.run`,
 * so one gate object can serve several accounts. The state then picks icon, colour and text from
 * `looks`. Retrying is left to the caller's `onRetry`; the view itself only remembers whether such
 * a call is still running.
 */
import CloudDoneRounded from '@mui/icons-material/CloudDoneRounded'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import SyncRounded from '@mui/icons-material/SyncRounded'
import WifiRounded from '@mui/icons-material/WifiRounded'
import { Box, IconButton, type SvgIcon, Tooltip } from '@mui/material'
import { useMemo, useState } from 'react'
import type { EventGateService, GateStateType } from '@/application/socket/event_gate'
import { AccountContext } from '@/core/context/account_context'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useLatest } from '@/platform/streams/use_latest'
import { CrossFade } from '@/presentation/shared/layout/cross_fade'
import { SpinningIcon } from './spinning_icon'

/**
 * The view only reads the gate, so any object with these two members will do.
 */
type GateReader = Pick<EventGateService, 'getState' | 'stateStream'>

/**
 * Being a `Record` over `GateStateType`, this does not compile until a newly added state has its
 * entry here. `color` is a key of the theme's `roles`.
 */
const looks: Record<GateStateType, { icon: typeof SvgIcon; color: 'primary' | 'error'; text: TextKey }> = {
  connecting: { icon: WifiRounded, color: 'primary', text: 'gate.connecting' },
  syncing: { icon: SyncRounded, color: 'primary', text: 'gate.syncing' },
  open: { icon: CloudDoneRounded, color: 'primary', text: 'gate.online' },
  closed: { icon: CloudOffRounded, color: 'error', text: 'gate.offline' },
  error: { icon: ErrorOutlineRounded, color: 'error', text: 'gate.error' },
  retryExhausted: { icon: ErrorOutlineRounded, color: 'error', text: 'gate.retry_exhausted' },
}

interface GateStateIndicatorProps {
  gate: GateReader
  userId: string
  /** Shown instead of "online". */
  openLabel?: string
  /** Offered as a button when connecting has failed often. */
  onRetry?: (userId: string) => Promise<unknown>
  /**
   * Without it, the text has the theme's `onSurfaceVariant` in each state.
   */
  textColor?: string
  /**
   * Replaces the colour from `looks` in each state, the error colour included.
   */
  iconColor?: string
}

/** Shows the state of an account's live connection. */
export function GateStateIndicator(props: GateStateIndicatorProps) {
  // Each account gets a component of its own, so that a running retry of another account does not affect it.
  return <AccountGate key={props.userId} {...props} />
}

function AccountGate({ gate, userId, openLabel, onRetry, textColor, iconColor }: GateStateIndicatorProps) {
  const translate = useTranslate()
  const state = useGateState(gate, userId)
  // Stays true until the promise of `onRetry` settles, even if the state changes meanwhile and the
  // button disappears.
  const [isRetrying, setRetrying] = useState(false)
  const { icon, color, text: textKey } = looks[state]
  // With `openLabel` "Chats", the state `open` gives "Chats", while `closed` still gives the text
  // of `gate.offline`. An empty label counts as none.
  const text = (state === 'open' && openLabel) || translate.get(textKey)

  const retry = async () => {
    setRetrying(true)
    // The button is disabled while this waits, so a second tap cannot start another retry.
    // `finally` enables it again whether the promise resolves or rejects.
    try {
      await onRetry?.(userId)
    } finally {
      setRetrying(false)
    }
  }
  return (
    <Box sx={{ display: 'inline-flex', alignItems: 'center', maxWidth: '100%', paddingInline: '4px' }}>
      {state === 'retryExhausted' && onRetry && (
        <IconButton disabled={isRetrying} aria-label={translate.get('label.try_again')} onClick={retry}>
          <RefreshRounded />
        </IconButton>
      )}
      <Tooltip title={text} enterDelay={200} describeChild>
        <Box
          role="status"
          sx={({ roles, typography }) => ({
            ...typography.labelSmall,
            display: 'flex',
            alignItems: 'center',
            gap: '8px',
            minWidth: 0,
            fontWeight: 600,
            color: textColor ?? roles.onSurfaceVariant,
            '--glyph': iconColor ?? roles[color],
          })}
        >
          <CrossFade id={state} milliseconds={120}>
            <Glyph icon={icon} spins={state === 'syncing'} />
          </CrossFade>
          <CrossFade id={text} milliseconds={200}>
            <Box component="span" sx={{ overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}>
              {text}
            </Box>
          </CrossFade>
        </Box>
      </Tooltip>
    </Box>
  )
}

/**
 * Must be rendered inside the status box, which sets `--glyph`.
 */
function Glyph({ icon: Icon, spins }: { icon: typeof SvgIcon; spins: boolean }) {
  const color = 'var(--glyph)'
  return spins ? <SpinningIcon icon={Icon} color={color} /> : <Icon sx={{ fontSize: 16, color }} />
}

/** Returns the state of an account's live connection, and renders the view again when it changes. */
export function useGateState(gate: GateReader, userId: string): GateStateType {
  // The account is not an argument of the gate: it is taken from the context in which
  // `stateStream` is read. The memo keeps that stream until the gate or the account changes.
  const changes = useMemo(() => AccountContext.run(userId, () => gate.stateStream), [gate, userId])
  return useLatest(changes, () => AccountContext.run(userId, () => gate.getState()))
}
