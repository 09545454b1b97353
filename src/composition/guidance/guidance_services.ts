import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import {
  LoadGuideProgressUseCase,
  SaveGuideProgressUseCase,
} from '@/application/guidance/guide_progress_use_cases'
import type { Subsystems } from '@/composition/subsystem'
import { Translate } from '@/core/texts/translate'
import type { AppGuideId } from '@/domain/guidance/app_guide'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { type HomeTab, HomeTabs } from '@/presentation/app/pages/home_tabs'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'
import { AppGuideCubit } from '@/presentation/features/guidance/app_guide_cubit'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'

export function register(services: Subsystems): void {
  services.add(
    AppGuideCubit,
    (get) =>
      new AppGuideCubit(get(AuthStateManager), {
        load: new LoadGuideProgressUseCase(get(UserSettingRepository)),
        save: new SaveGuideProgressUseCase(get(UserSettingRepository)),
      }),
  )
}

export function start(get: Lookup): void {
  get(AppGuideCubit).effects.subscribe((guide) => goTo(get, guide))
}

/** Where each guide begins: on a tab of the home page, or on a page of its own. */
const places: Record<AppGuideId, HomeTab | ((get: Lookup, accountId: string) => ReactNode)> = {
  home: 'home',
  explore: 'explore',
  chats: 'chats',
  conversation: 'chats',
  profile: (get, userId) => get(UserProfileRouteBuilder).buildProfile({ userId }),
  profileInfo: (get) => get(UserProfileRouteBuilder).buildProfileInfo(),
  workspace: (get, accountId) => get(WorkspaceRouteBuilder).buildOnboarding({ accountId, role: 'member' }),
  settings: 'settings',
  security: (get) => get(SecurityRouteBuilder).buildSettings(),
}

function goTo(get: Lookup, guide: AppGuideId): void {
  const accountId = get(AuthStateManager).currentUserId
  if (accountId === null) return
  const navigator = get(AppNavigator)
  navigator.popToFirst()
  const place = places[guide]
  if (typeof place === 'string') get(HomeTabs).select(accountId, place)
  else void navigator.push(() => place(get, accountId))
  if (guide === 'conversation') {
    const translate = new Translate(get(UserPreferencesRepository).locale)
    SnackBarHelper.show(translate.get('guide.choose_conversation'))
  }
}
