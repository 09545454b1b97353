import { type ReactNode, useEffect, useState } from 'react'
import { distinctUntilChanged, map } from 'rxjs'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import { FloatingMessages } from '@/core/helpers/floating_messages'
import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import { ToastHelper } from '@/core/helpers/toast_helper'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { mirrorHistory } from '@/platform/navigation/history_mirror'
import { AppNavigator } from '@/platform/navigation/navigator'
import { NavigatorView } from '@/platform/navigation/navigator_view'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { ErrorBoundary } from './error_boundary'
import { AccountNavigationReadiness } from './routing/account_navigation_readiness'
import { guardAccountRoutes } from './routing/account_route_guard'

interface MyAppProps {
  services: ServiceLocator
  /** The first page while nobody is signed in. */
  buildSignedOut: () => ReactNode
  /** The gate and home page of an account; each account gets its own, with a state of its own. */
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
  useAccountRoutes(services)
  const errors = services.get(GlobalErrorHandler)
  return (
    <ServicesContext value={services}>
      <AppThemeProvider mode={mode} language={language}>
        <ErrorBoundary onError={(error, stack) => errors.onViewError(error, stack)}>
          <NavigatorView
            navigator={navigator}
            home={
              <ErrorBoundary key={userId ?? ''} onError={(error, stack) => errors.onViewError(error, stack)}>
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

/** Keeps the open pages and the readiness for new ones in step with the account on screen. */
function useAccountRoutes(services: ServiceLocator): void {
  const [readiness] = useState(() => services.get(AccountNavigationReadiness))
  useEffect(() => {
    const accounts = services.get(AuthStateManager)
    const userIds = accounts.authStateStream.pipe(
      map((state) => state.currentUser?.userId ?? null),
      distinctUntilChanged(),
    )
    const initialUserId = accounts.currentUserId
    readiness.begin(initialUserId)
    const subscription = userIds.subscribe((userId) => readiness.begin(userId))
    const endGuard = guardAccountRoutes({
      navigator: services.get(AppNavigator),
      initialUserId,
      userIds,
      onReset: () => {
        ToastHelper.dismiss()
        SnackBarHelper.dismiss()
      },
      onRoutesReady: (userId) => readiness.routesReady(userId),
    })
    return () => {
      subscription.unsubscribe()
      endGuard()
    }
  }, [services, readiness])
}
