/*
 * Connects the application's frame to its two states: the verification page while signed out, and
 * an account's gated home page once signed in.
 */
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { MyApp } from '@/presentation/app/my_app'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { buildHome } from './signed_in_pages'

export function RootView({ services }: { services: ServiceLocator }) {
  // `services.get` is handed over without its object, so it has to work when called on its own.
  return (
    <MyApp
      services={services}
      buildSignedOut={() => services.get(AccountRouteBuilder).buildVerification()}
      buildSignedIn={(userId) => buildHome(services.get, userId)}
    />
  )
}
