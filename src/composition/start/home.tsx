/*
 * Registers how the home page is built for an account and puts that page together from the
 * features' route builders. Each tab is created on demand inside an error boundary of its own,
 * while the guide center is passed on without one. The chat pages and the guided tour are lazy
 * views, and the tour also waits until the account is ready and the page is quiet.
 */
import { type ReactNode, useState } from 'react'
import { filter, firstValueFrom } from 'rxjs'
import type { Subsystem } from '@/composition/subsystem'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { whenQuiet } from '@/platform/navigation/when_quiet'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ErrorBoundary } from '@/presentation/app/error_boundary'
import { HomePage } from '@/presentation/app/pages/home_page'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { HomeRouteBuilder } from '@/presentation/app/routing/home_route_builder'
import { ExploreRouteBuilder } from '@/presentation/features/explore/routing/explore_route_builder'
import { GuidanceRouteBuilder } from '@/presentation/features/guidance/routing/guidance_route_builder'
import { SettingsRouteBuilder } from '@/presentation/features/settings/routing/settings_route_builder'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'

export const home: Subsystem = {
  register(services) {
    services.add(HomeRouteBuilder, (get) => ({
      buildHome: (userId) => <Home get={get} userId={userId} />,
    }))
  },
}

function Home({ get, userId }: { get: Lookup; userId: string }) {
  const readiness = get(AccountNavigationReadiness)
  // Looks up the handler only when an error occurs, not while rendering.
  const onError = (error: unknown, stack: string) => get(GlobalErrorHandler).onViewError(error, stack)
  // The initializer runs once per mounted component. Calling `lazyViews` directly in the body
  // would create a new loader on each render.
  const [chatPages] = useState(() => lazyViews(() => import('@/composition/chat/chat_pages')))
  const [guidance] = useState(() =>
    lazyViews(async () => {
      // Passes over other accounts: with `userId` 'a', a ready value of 'b' is ignored and the
      // wait goes on until 'a' arrives.
      await firstValueFrom(readiness.ready$.pipe(filter((ready) => ready === userId)))
      await new Promise<void>(whenQuiet)
      // Both outcomes of the preload resolve. After a failure the views get null, so
      // `routes?.buildTour()` yields undefined and nothing is drawn.
      const routes = get(GuidanceRouteBuilder)
      // If the tour's code cannot be loaded, for example offline, there is no tour until the home page is opened anew.
      return routes.preload().then(
        () => routes,
        () => null,
      )
    }),
  )
  /** Confines an error to its tab, for example if the tab's code cannot be loaded. */
  const alone = (tab: ReactNode) => <ErrorBoundary onError={onError}>{tab}</ErrorBoundary>
  // The tour sits beside the home page in a boundary with an empty fallback, so an error in it
  // removes only the tour.
  return (
    <>
      <HomePage
        accountId={userId}
        buildHome={(isActive) => alone(get(WorkspaceRouteBuilder).buildHome({ accountId: userId, isActive }))}
        buildChats={() => alone(chatPages(({ buildChatList }) => buildChatList(get, userId)))}
        buildExplore={() => alone(get(ExploreRouteBuilder).buildExplore(userId))}
        buildSettings={() => alone(get(SettingsRouteBuilder).buildSettings())}
        buildGuideCenter={() => get(GuidanceRouteBuilder).buildCenter()}
      />
      <ErrorBoundary onError={onError} fallback={null}>
        {guidance((routes) => routes?.buildTour())}
      </ErrorBoundary>
    </>
  )
}
