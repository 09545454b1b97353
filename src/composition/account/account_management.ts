import { AccountDeactivationNotice } from '@/application/account/account_deactivation_notice'
import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { RecallNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import { ReasonsToStay } from '@/application/account/reasons_to_stay'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { Translate } from '@/core/texts/translate'
import { AccountRepository } from '@/domain/account/account_repository'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { AccountRemoteDataSource } from '@/infrastructure/account/account_remote_data_source'
import { AccountRepositoryImpl } from '@/infrastructure/account/account_repository_impl'
import { KeptSteps } from '@/infrastructure/account/kept_steps'
import { OpenChangeStore } from '@/infrastructure/http/open_change_store'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { AccountManagementRouteBuilder } from '@/presentation/features/account/routing/account_management_route_builder'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { showAccountDeactivatedDialog } from '@/presentation/shared/help/account_deactivated_dialog'

const pages = lazyViews(() => import('./account_management_pages'))

/** Changing the phone number, deleting the account, and telling users when the service has ended a sign-in. */
export const accountManagement: Subsystem = {
  register(services) {
    services.addClass(ReasonsToStay)
    services.addClass(AccountRemoteDataSource, AppHttpClient, OpenChanges, AuthStateManager)
    services.add(
      AccountRepository,
      (get) => new AccountRepositoryImpl(get(AccountRemoteDataSource), get(Guard)),
    )
    services.add(AccountManagementRouteBuilder, (get) => pages.routes(get, 'buildManagement'))
  },

  start(get) {
    get(AccountHooks).signInEnded.push(({ mobileNumber }) => {
      const translate = new Translate(get(UserPreferencesRepository).locale)
      // Unicode isolate characters keep the number left-to-right, even in a Persian sentence.
      const number = `\u2066${mobileNumber}\u2069`
      SnackBarHelper.show(translate.get('sessions.ended', { number }), { type: 'warning' })
    })
    const recallNewMobiles = async () => {
      const accounts = get(AuthStateManager)
      const useCase = new RecallNewMobileUseCase(get(AccountRepository), accounts)
      await Promise.all(accounts.accounts.map(({ userId }) => useCase.call(userId)))
    }
    get(StartupTasks).addAfterFirstFrame('RecallNewMobileUseCase', recallNewMobiles)
    get(StartupTasks).addOnResume('RecallNewMobileUseCase', recallNewMobiles)
    const openChanges = get(OpenChangeStore)
    get(AccountHooks).leftByChoice.push(
      (accountId) =>
        void get(Guard).runBoundary(
          () => openChanges.forgetPersonal(accountId),
          'OpenChangeStore.forgetPersonal',
        ),
    )
    get(AccountHooks).leftByChoice.push((accountId) => void get(KeptSteps).phoneChangeOf(accountId).delete())
    get(AccountDeactivationNotice).events.subscribe(
      ({ mobileNumber }) => void showAccountDeactivatedDialog(get(AppNavigator), mobileNumber),
    )
  },
}
