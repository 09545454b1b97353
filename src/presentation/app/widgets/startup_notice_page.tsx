import { Box, Button, Typography } from '@mui/material'
import { useState } from 'react'
import type { Language } from '@/core/texts/language'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

interface StartupNoticeProps {
  title: TextKey
  message: TextKey
  /** The label of a button that may solve the problem, if there is a way. */
  action?: TextKey
  /** Has to lead to another screen. Until that appears, the button shows a progress indicator. */
  onAction?: () => void
  /** The label of a second button, for a solution that costs the user more. */
  lastResort?: TextKey
  onLastResort?: () => void
}

/** Fills the screen when the application cannot run. Uses no services, because they may be what has failed. */
export function StartupNoticePage(notice: StartupNoticeProps) {
  const language: Language = document.documentElement.lang === 'en' ? 'en' : 'fa'
  return (
    <AppThemeProvider language={language}>
      <Notice key={notice.message} {...notice} />
    </AppThemeProvider>
  )
}

function Notice({ title, message, action, onAction, lastResort, onLastResort }: StartupNoticeProps) {
  const translate = useTranslate()
  const [isBusy, setBusy] = useState(false)
  const aimed = useAimedAt()
  const act = (action: (() => void) | undefined) => {
    setBusy(true)
    action?.()
  }
  return (
    <Box
      component="main"
      sx={{
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'safe center',
        gap: '12px',
        height: '100dvh',
        overflow: 'auto',
        padding: '24px',
        textAlign: 'center',
      }}
    >
      <Typography component="h1" variant="titleLarge">
        {translate.get(title)}
      </Typography>
      <Typography>{translate.get(message)}</Typography>
      {action && (
        <Button variant="filled" loading={isBusy} onClick={() => act(onAction)} sx={{ marginTop: '12px' }}>
          {translate.get(action)}
        </Button>
      )}
      {lastResort && (
        <Button ref={aimed} disabled={isBusy} onClick={() => act(onLastResort)}>
          {translate.get(lastResort)}
        </Button>
      )}
    </Box>
  )
}
