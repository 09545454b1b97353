/*
 * Wires up account management: the repository behind it, its route builder, and two reactions to
 * account events. The subsystem works in two steps. The first enters factories into the container,
 * and the second resolves shared objects from it and attaches listeners to them. Those listeners
 * turn an ended sign-in into a warning and a deactivation notice into a dialog.
 */
import { AccountHooks } from '@/application/abstractions/account_hooks'
import { ReasonsToStay } from '@/application/abstractions/reasons_to_stay'
import { AccountDeactivationNotice } from '@/application/services/account_deactivation_notice'
import { Guard } from '@/core/errors/guard'
import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import { AppHttpClient } from '@/core/network/app_http_client'
import { Translate } from '@/core/texts/translate'
import { AccountRepository } from '@/domain/repositories/account_repository'
import { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { AccountRemoteDataSource } from '@/infrastructure/data_sources/remote/account_remote_data_source'
import { AccountRepositoryImpl } from '@/infrastructure/repositories/account_repository_impl'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { AccountManagementRouteBuilder } from '@/presentation/features/account/routing/account_management_route_builder'
import { showAccountDeactivatedDialog } from '@/presentation/features/help/account_deactivated_dialog'
import type { Subsystem } from './subsystem'

/**
 * The dynamic import keeps the pages out of this module's static imports, so registering the
 * subsystem does not pull them in.
 */
const pages = lazyViews(() => import('./pages/account_management_pages'))

/** What a user does with a signed-in account, and what the service does with it. */
export const accountManagement: Subsystem = {
  register(services) {
    services.addClass(ReasonsToStay)
    services.addClass(AccountRemoteDataSource, AppHttpClient)
    services.add(
      AccountRepository,
      (get) => new AccountRepositoryImpl(get(AccountRemoteDataSource), get(Guard)),
    )
    services.add(AccountManagementRouteBuilder, (get) => ({
      // Passes the container's get on to the page module, so the pages resolve their services from
      // the same container.
      buildManagement: (userId) => pages(({ buildManagement }) => buildManagement(get, userId)),
    }))
  },

  start(get) {
    get(AccountHooks).signInEnded.push(({ mobileNumber }) => {
      // Built inside the handler, not once at the start, so the text follows the locale that is
      // set when the sign-in ends.
      const translate = new Translate(get(UserPreferencesRepository).locale)
      // Between these marks a number runs from left to right in a Persian sentence too.
      const number = `\u2066${mobileNumber}\u2069`
      SnackBarHelper.show(translate.get('sessions.ended', { number }), { type: 'warning' })
    })
    // The subscription is not kept, so nothing here can end it. A second start on the same
    // container would show the dialog twice.
    get(AccountDeactivationNotice).events.subscribe(
      () => void showAccountDeactivatedDialog(get(AppNavigator)),
    )
  },
}
