/*
 * Builds the gate and the home page of a signed-in account without waiting for the later
 * subsystems. Views that need those subsystems are wrapped in lazy views that first await `begin`,
 * so the page's frame can appear earlier than their content. The tour waits for the account's
 * readiness instead, which the gate reports through `onReady`.
 */
import { type ReactNode, useCallback, useState } from 'react'
import { filter, firstValueFrom } from 'rxjs'
import { LaterSubsystems } from '@/composition/subsystem'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { whenQuiet } from '@/platform/navigation/when_quiet'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ErrorBoundary } from '@/presentation/app/error_boundary'
import { AccountExits } from '@/presentation/app/navigation/account_exits'
import { HomePage } from '@/presentation/app/pages/home_page'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { AppStartupGate } from '@/presentation/app/startup/app_startup_gate'
import { ExploreRouteBuilder } from '@/presentation/features/explore/routing/explore_route_builder'
import { GuidanceRouteBuilder } from '@/presentation/features/guidance/routing/guidance_route_builder'
import { SettingsRouteBuilder } from '@/presentation/features/settings/routing/settings_route_builder'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'
import { createStartupGate } from './startup_gate'

/** An account's gate and home page; each account gets its own, with a state of its own. */
export const buildHome = (get: Lookup, userId: string): ReactNode => (
  <SignedIn key={userId} get={get} userId={userId} />
)

function SignedIn({ get, userId }: { get: Lookup; userId: string }) {
  const readiness = get(AccountNavigationReadiness)
  const onError = (error: unknown, stack: string) => get(GlobalErrorHandler).onViewError(error, stack)
  // The tabs are made before everything has started.
  const [started] = useState(() =>
    lazyViews(async () => {
      // `begin` can be awaited from several places, because a subsystem that has started is not
      // started again.
      await get(LaterSubsystems).begin()
      // The value itself is not used by the views below. What counts is that it arrives after
      // `begin`, when the route builders of the later subsystems can be looked up.
      return { get }
    }),
  )
  const [chatPages] = useState(() =>
    lazyViews(async () => {
      // The import follows `begin` instead of running beside it, so the chat list is built only
      // when its services are registered.
      await get(LaterSubsystems).begin()
      return import('@/composition/chat/chat_pages')
    }),
  )
  // Kept in state like the two above, so that a new render does not start the waiting and loading
  // again.
  const [guidance] = useState(() =>
    lazyViews(async () => {
      // Resolves at the first value equal to this account's ID and then unsubscribes. A value for
      // another account does not start the tour.
      await firstValueFrom(readiness.ready$.pipe(filter((ready) => ready === userId)))
      // `whenQuiet` serves as the promise's executor, so it receives `resolve` as the callback to
      // call.
      await new Promise<void>(whenQuiet)
      const routes = get(GuidanceRouteBuilder)
      // Without a network, the next start is early enough.
      return routes.preload().then(
        () => routes,
        () => null,
      )
    }),
  )
  /** A tab whose code does not come leaves the others as they are. */
  const alone = (tab: ReactNode) => <ErrorBoundary onError={onError}>{tab}</ErrorBoundary>
  // Keeps the same function between renders as long as the account and the readiness object stay
  // the same.
  const onReady = useCallback(() => readiness.startupReady(userId), [readiness, userId])
  // The settings tab is looked up directly, without `started`, so its route builder must be
  // registered before the later subsystems begin. The guide center waits for them but has no
  // boundary of its own here.
  return (
    <AppStartupGate
      createCubit={() => createStartupGate(get, userId)}
      onReady={onReady}
      isKnown={readiness.isKnown(userId)}
      exits={<AccountExits userId={userId} />}
    >
      <HomePage
        accountId={userId}
        buildHome={(isActive) =>
          alone(started(() => get(WorkspaceRouteBuilder).buildHome({ accountId: userId, isActive })))
        }
        buildChats={() => alone(chatPages(({ buildChatList }) => buildChatList(get, userId)))}
        buildExplore={() => alone(started(() => get(ExploreRouteBuilder).buildExplore(userId)))}
        buildSettings={() => alone(get(SettingsRouteBuilder).buildSettings())}
        buildGuideCenter={() => started(() => get(GuidanceRouteBuilder).buildCenter())}
      />
      <ErrorBoundary onError={onError} fallback={null}>
        {guidance((routes) => routes?.buildTour())}
      </ErrorBoundary>
    </AppStartupGate>
  )
}
