/*
 * Builds the root of the React tree. The app frame receives one builder for the signed-out state,
 * which shows the verification page, and one for a signed-in user. The signed-in part puts the
 * home page behind a startup gate made for that user, and hands over each tab as a builder.
 */
import { useCallback, useState } from 'react'
import { lazyViews } from '@/platform/navigation/lazy_view'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { MyApp } from '@/presentation/app/my_app'
import { AccountExits } from '@/presentation/app/navigation/account_exits'
import { HomePage } from '@/presentation/app/pages/home_page'
import { HomeTab } from '@/presentation/app/pages/home_tab'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { AppStartupGate } from '@/presentation/app/startup/app_startup_gate'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { SettingsRouteBuilder } from '@/presentation/features/settings/routing/settings_route_builder'
import { createStartupGate } from './shell'
import { LaterSubsystems } from './subsystem'

/**
 * The user id is the key of the signed-in part, so a change of account mounts it anew and no state
 * of the previous user carries over.
 */
export function RootView({ services }: { services: ServiceLocator }) {
  return (
    <MyApp
      services={services}
      buildSignedOut={() => services.get(AccountRouteBuilder).buildVerification()}
      buildSignedIn={(userId) => <SignedIn key={userId} services={services} userId={userId} />}
    />
  )
}

function SignedIn({ services, userId }: { services: ServiceLocator; userId: string }) {
  const readiness = services.get(AccountNavigationReadiness)
  // The list of chats is made behind the home tab, perhaps before everything has started.
  const [chatPages] = useState(() =>
    lazyViews(async () => {
      // The chat pages look up services in the locator, so the later subsystems must have begun
      // before the module is handed over.
      await services.get(LaterSubsystems).begin()
      return import('./pages/chat_pages')
    }),
  )
  // Stays the same function while the account does, so a render alone never looks like a new
  // callback to the gate.
  const onReady = useCallback(() => readiness.startupReady(userId), [readiness, userId])
  return (
    <AppStartupGate
      createCubit={() => createStartupGate(services.get, userId)}
      onReady={onReady}
      isKnown={readiness.isKnown(userId)}
      exits={<AccountExits userId={userId} />}
    >
      <HomePage
        buildHome={() => <HomeTab />}
        buildChats={() => chatPages(({ buildChatList }) => buildChatList(services.get, userId))}
        buildSettings={() => services.get(SettingsRouteBuilder).buildSettings()}
      />
    </AppStartupGate>
  )
}
