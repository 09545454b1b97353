import { Dialog, SwipeableDrawer } from '@mui/material'
import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react'
import type { AppNavigator, Route } from './navigator'

const NavigatorContext = createContext<AppNavigator | null>(null)
const RouteContext = createContext<Route | null>(null)

export function useNavigator(): AppNavigator {
  const navigator = useContext(NavigatorContext)
  if (!navigator) throw new Error('There is no NavigatorView above this view.')
  return navigator
}

/** The route in which the view stands, or null on the home page. */
export function useRoute(): Route | null {
  return useContext(RouteContext)
}

/** The way to close the route in which the view stands, with its answer. */
export function useClose<T = void>(): (result?: T) => void {
  const navigator = useNavigator()
  const route = useRoute()
  return (result) => route && navigator.close(route, result)
}

/** Refuses "back" on this view's route while `refuse` is true; `onBack` hears of each attempt. */
export function useBackRefusal(refuse: boolean, onBack?: () => void): void {
  const route = useRoute()
  useEffect(() => {
    if (!refuse) return
    return route?.addRefusal(() => {
      onBack?.()
      return true
    })
  }, [route, refuse, onBack])
}

/** Whether a page covers the one in which the view stands. */
export function useIsCovered(): boolean {
  const navigator = useNavigator()
  const route = useRoute()
  return useSyncExternalStore(
    (changed) => {
      const subscription = navigator.routes$.subscribe(changed)
      return () => subscription.unsubscribe()
    },
    () => navigator.isCovered(route),
  )
}

/** The home page with everything that is open above it. Covered pages stay mounted but take no input. */
export function NavigatorView({ navigator, home }: { navigator: AppNavigator; home: ReactNode }) {
  const routes = useSyncExternalStore(
    (changed) => {
      const subscription = navigator.routes$.subscribe(changed)
      return () => subscription.unsubscribe()
    },
    () => navigator.routes,
  )
  return (
    <NavigatorContext value={navigator}>
      <PageLayer covered={navigator.isCovered(null)}>{home}</PageLayer>
      {routes.map((route) => (
        <RouteContext value={route} key={route.id}>
          <RouteLayer route={route} covered={navigator.isCovered(route)} leaving={route.leaving} />
        </RouteContext>
      ))}
    </NavigatorContext>
  )
}

function PageLayer({
  covered,
  entering,
  children,
}: {
  covered: boolean
  entering?: boolean
  children: ReactNode
}) {
  return (
    <div
      className={entering ? 'page-layer page-layer-entering' : 'page-layer'}
      inert={covered}
      data-covered={covered}
    >
      {children}
    </div>
  )
}

function RouteLayer({ route, covered, leaving }: { route: Route; covered: boolean; leaving: boolean }) {
  const navigator = useNavigator()
  const [content] = useState(() => route.build())
  if (route.kind === 'page') {
    return (
      <PageLayer covered={covered} entering>
        {content}
      </PageLayer>
    )
  }
  const dismiss = (_: unknown, reason?: string) => {
    if ((reason === 'backdropClick' && !route.dismissible) || route.refusesBack) return
    navigator.close(route)
  }
  const exited = () => navigator.remove(route)
  if (route.kind === 'dialog') {
    return (
      <Dialog open={!leaving} onClose={dismiss} slotProps={{ transition: { onExited: exited } }}>
        {content}
      </Dialog>
    )
  }
  return (
    <SwipeableDrawer
      anchor="bottom"
      open={!leaving}
      onClose={dismiss}
      onOpen={() => {}}
      disableSwipeToOpen
      slotProps={{ transition: { onExited: exited } }}
    >
      {content}
    </SwipeableDrawer>
  )
}
