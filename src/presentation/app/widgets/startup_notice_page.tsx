import { Box, Button, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { type Language, useTranslate } from '@/core/texts/translate'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'

interface StartupNoticeProps {
  title: TextKey
  message: TextKey
  /** Offered where another attempt can help. */
  onRetry?: () => void
}

/** The whole screen while the application cannot run. Needs no service: those are what may have failed. */
export function StartupNoticePage(notice: StartupNoticeProps) {
  const language: Language = navigator.language.startsWith('fa') ? 'fa' : 'en'
  return (
    <AppThemeProvider mode="system" language={language}>
      <Notice {...notice} />
    </AppThemeProvider>
  )
}

function Notice({ title, message, onRetry }: StartupNoticeProps) {
  const translate = useTranslate()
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
      {onRetry && (
        <Button variant="filled" onClick={onRetry} sx={{ marginTop: '12px' }}>
          {translate.get('startup.retry')}
        </Button>
      )}
    </Box>
  )
}
