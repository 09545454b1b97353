import CheckRounded from '@mui/icons-material/CheckRounded'
import FlagRounded from '@mui/icons-material/FlagRounded'
import { Box, Button, IconButton } from '@mui/material'
import { useEffect, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'

interface RunActionsProps {
  label: TextKey
  /** What the button is about: another stage, say, under the same name. */
  subject: string
  onAction: () => void
  /** Offers to end the session before its end. */
  onFinish?: () => void
  isBusy: boolean
}

/** In milliseconds. */
const settling = 400

/**
 * The one thing to do next, large enough for wet fingers. A finger that taps twice meant what it saw: a button that
 * has just changed does not count yet.
 */
export function RunActions({ label, subject, onAction, onFinish, isBusy }: RunActionsProps) {
  const translate = useTranslate()
  const [settled, setSettled] = useState(subject)
  const isSettled = settled === subject
  useEffect(() => {
    const timer = setTimeout(() => setSettled(subject), settling)
    return () => clearTimeout(timer)
  }, [subject])
  return (
    <Box sx={barStyle}>
      <Button
        variant="contained"
        fullWidth
        disabled={isBusy}
        startIcon={<CheckRounded />}
        aria-disabled={!isSettled}
        onClick={() => isSettled && onAction()}
        sx={{ minHeight: 64, borderRadius: '20px', fontSize: '1.25rem', fontWeight: 700 }}
      >
        {translate.get(label)}
      </Button>
      {onFinish && (
        <IconButton
          aria-label={translate.get('workout.session.complete')}
          disabled={isBusy}
          onClick={onFinish}
          sx={{ width: 64, height: 64 }}
        >
          <FlagRounded />
        </IconButton>
      )}
    </Box>
  )
}

export const barStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
  width: '100%',
  maxWidth: 760,
  marginInline: 'auto',
  padding: '12px',
  paddingBottom: 'max(12px, env(safe-area-inset-bottom))',
} as const
