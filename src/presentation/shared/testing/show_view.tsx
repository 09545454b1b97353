import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { onTestFinished } from 'vitest'
import type { Language } from '@/core/texts/language'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import { AppNavigator } from '@/platform/navigation/navigator'
import { NavigatorView } from '@/platform/navigation/navigator_view'
import { FloatingMessages } from '@/presentation/shared/feedback/floating_messages'

/** Shows a view as the home page of an application, until the test ends. */
export function showView(
  view: ReactNode,
  language: Language = 'en',
  navigator = new AppNavigator(),
): AppNavigator {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  root.render(
    <AppThemeProvider mode="light" language={language}>
      <NavigatorView navigator={navigator} home={view} />
      <FloatingMessages />
    </AppThemeProvider>,
  )
  onTestFinished(() => {
    root.unmount()
    place.remove()
  })
  return navigator
}
