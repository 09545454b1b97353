import { type ReactNode, useEffect } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { mirrorHistory } from '@/platform/navigation/history_mirror'
import { AppNavigator } from '@/platform/navigation/navigator'
import { NavigatorView } from '@/platform/navigation/navigator_view'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { FloatingMessages } from '@/presentation/shared/feedback/floating_messages'
import { ErrorBoundary } from './error_boundary'
import { AccountNavigationReadiness } from './routing/account_navigation_readiness'
import { guardAccountRoutes } from './routing/account_route_guard'

interface MyAppProps {
  services: ServiceLocator
  /** The first page while nobody is signed in. */
  buildSignedOut: () => ReactNode
  /** Builds the start-up checks and the home page of an account. Each account gets its own, with a state of its own. */
  buildSignedIn: (userId: string) => ReactNode
}

/** The root of all views: theme and texts as the user wants them, and the pages of the account on screen. */
export function MyApp({ services, buildSignedOut, buildSignedIn }: MyAppProps) {
  const preferences = services.get(UserPreferencesRepository)
  const mode = useLatest(preferences.themeModeStream, () => preferences.themeMode)
  const language = useLatest(preferences.localeStream, () => preferences.locale)
  const accounts = services.get(AuthStateManager)
  const userId = useLatest(accounts.authStateStream, () => accounts.currentUserId)
  const navigator = services.get(AppNavigator)
  useEffect(() => mirrorHistory(navigator), [navigator])
  useEffect(
    () => guardAccountRoutes(accounts, navigator, services.get(AccountNavigationReadiness)),
    [accounts, navigator, services],
  )
  const errors = services.get(GlobalErrorHandler)
  const onError = (error: unknown, stack: string) => errors.onViewError(error, stack)
  return (
    <ServicesContext value={services}>
      <AppThemeProvider mode={mode} language={language}>
        <ErrorBoundary onError={onError}>
          <NavigatorView
            navigator={navigator}
            protect={(view) => <ErrorBoundary onError={onError}>{view}</ErrorBoundary>}
            home={
              <ErrorBoundary key={userId ?? ''} onError={onError}>
                {userId ? buildSignedIn(userId) : buildSignedOut()}
              </ErrorBoundary>
            }
          />
        </ErrorBoundary>
        <FloatingMessages />
      </AppThemeProvider>
    </ServicesContext>
  )
}
