import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { MyApp } from '@/presentation/app/my_app'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { SignedIn } from './signed_in'

/** The application's views: the sign-in, or the home page of the account that is signed in. */
export function FirstScreen({ services }: { services: ServiceLocator }) {
  return (
    <MyApp
      services={services}
      buildSignedOut={() => services.get(AccountRouteBuilder).buildVerification()}
      buildSignedIn={(userId) => <SignedIn key={userId} get={services.get} userId={userId} />}
    />
  )
}
