/*
 * Builds the settings page and wires it to the stored preferences, the notification permission and
 * the navigator. The page knows neither the locator nor the current user: it gets callbacks that
 * look both up when they are called.
 */
import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { SetNotificationsEnabledUseCase } from '@/application/settings/set_notifications_enabled_use_case'
import { PushPlatform } from '@/domain/notifications/push_platform'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import { NotificationPermission } from '@/platform/notifications/notification_permission'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountManagementRouteBuilder } from '@/presentation/features/account/routing/account_management_route_builder'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'
import { SettingsCubit } from '@/presentation/features/settings/settings_cubit'
import { SettingsPage } from '@/presentation/features/settings/settings_page'

export function buildSettings(get: Lookup): ReactNode {
  const preferences = get(UserPreferencesRepository)
  const permission = get(NotificationPermission)
  // The use case and the cubit share the same preferences and permission objects, so both work on
  // the same state.
  const setNotifications = new SetNotificationsEnabledUseCase(preferences, permission)
  const createCubit = () => new SettingsCubit(preferences, permission, setNotifications)
  // Turns a page builder into a click handler. The user id is read at the click, not when the
  // settings are built, so the page opens for whoever is signed in by then.
  const open = (build: (userId: string) => ReactNode) => () => {
    const userId = get(AuthStateManager).currentUserId
    // Without a signed-in user the click does nothing.
    if (userId) void get(AppNavigator).push(() => build(userId))
  }
  return (
    <SettingsPage
      createCubit={createCubit}
      hasPushMessages={get(PushPlatform).isAvailable}
      openAccountManagement={open((userId) => get(AccountManagementRouteBuilder).buildManagement(userId))}
      openHelp={open((userId) => get(HelpRouteBuilder).buildHelp(userId))}
    />
  )
}
