/*
 * Changes brightness and language on one mounted tree and reads the browser's computed styles,
 * which show what the theme's CSS variables and mirrored rules result in.
 */
import { Box } from '@mui/material'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { Language } from '../texts/language'
import { AppThemeProvider } from './app_theme_provider'
import { hasLightDark, standInForLightDark } from './light_dark'
import type { ThemeMode } from './theme_mode'

// The application does the same when it starts.
if (!hasLightDark) standInForLightDark()

test('changes the brightness and the direction immediately', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (mode: ThemeMode, language: Language) =>
    root.render(
      <AppThemeProvider mode={mode} language={language}>
        <Box data-testid="box" sx={({ roles }) => ({ marginLeft: '7px', color: roles.primary })} />
      </AppThemeProvider>,
    )
  const style = () => getComputedStyle(page.getByTestId('box').element())

  show('light', 'en')
  // Polls because `root.render` returns before React has updated the page; a lookup that fails is
  // retried too.
  await expect.poll(() => style().color).toBe('rgb(0, 104, 122)')
  expect(style().marginLeft).toBe('7px')
  show('dark', 'fa')
  await expect.poll(() => style().color).toBe('rgb(132, 210, 230)')
  // The box sets `marginLeft` in both languages; right-to-left output turns its 7px into a right
  // margin.
  expect(style().marginRight).toBe('7px')
  expect(document.documentElement).toMatchObject({ lang: 'fa', dir: 'rtl' })
  root.unmount()
})
