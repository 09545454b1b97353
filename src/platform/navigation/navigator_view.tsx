import { Dialog, Popover, SwipeableDrawer, useTheme } from '@mui/material'
import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useLatest } from '@/platform/streams/use_latest'
import { coverFinger, followFinger } from '@/platform/taps/cover_finger'
import { doubleTap, reaction } from '@/platform/taps/pauses'
import './navigation.css'
import { nameByContent, useFocusAfterwards, useFocusOfPage } from './focus_of_page'
import type { AppNavigator, Route, RouteKind } from './navigator'

export const NavigatorContext = createContext<AppNavigator | null>(null)
const RouteContext = createContext<Route | null>(null)

export function useNavigator(): AppNavigator {
  const navigator = useContext(NavigatorContext)
  if (!navigator) throw new Error('There is no NavigatorView above this view.')
  return navigator
}

/** The route in which the view stands; null on the home page, and for a view outside of all pages. */
export function useRoute(): Route | null {
  return useContext(RouteContext)
}

/** Returns a function that closes the view's route with a result. */
export function useClose<T = void>(): (result?: T) => void {
  const navigator = useNavigator()
  const route = useRoute()
  return (result) => route && navigator.close(route, result)
}

/** Refuses "back" on the view's route while `refuse` is true. Each attempt calls `onBack`. */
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

/** While `isHeld` is true, no update or notification closes the view's page without asking. */
export function useRouteHold(isHeld: boolean): void {
  const route = useRoute()
  useEffect(() => (isHeld ? route?.hold() : undefined), [route, isHeld])
}

/** While `isWorking` is true, the view's page stays open, so that it can tell the user how saving or sending ends. */
export function useStayWhile(isWorking: boolean): void {
  useBackRefusal(isWorking)
  useRouteHold(isWorking)
}

interface NavigatorViewProps {
  navigator: AppNavigator
  home: ReactNode
  /** Wraps the content of each route in an error boundary, so that a view that fails does not break the others. */
  protect?: (view: ReactNode) => ReactNode
}

/** The home page with everything that is open above it. Covered pages stay mounted but take no input. */
export function NavigatorView({ navigator, home, protect = (view) => view }: NavigatorViewProps) {
  const routes = useLatest(navigator.routes$, () => navigator.routes)
  useEffect(followFinger, [])
  return (
    <NavigatorContext value={navigator}>
      <div className="page-stack">
        <PageLayer covered={navigator.isCovered(null)}>{home}</PageLayer>
        {routes.map((route) => (
          <RouteContext value={route} key={route.id}>
            <RouteLayer
              route={route}
              covered={navigator.isCovered(route)}
              leaving={route.leaving}
              protect={protect}
            />
          </RouteContext>
        ))}
      </div>
    </NavigatorContext>
  )
}

interface PageLayerProps {
  covered: boolean
  /** Undefined for the home page, which is never opened or closed. */
  route?: Route
  children: ReactNode
}

function PageLayer({ covered, route, children }: PageLayerProps) {
  const navigator = useNavigator()
  const layer = useRef<HTMLElement>(null)
  const leaving = route?.leaving ?? false
  useFocusOfPage(layer, covered, route !== undefined)
  useEffect(() => {
    if (!route || !leaving) return
    const movements = layer.current?.getAnimations() ?? []
    Promise.allSettled(movements.map(({ finished }) => finished)).then(() => navigator.remove(route))
  }, [navigator, route, leaving])
  return (
    <section
      ref={layer}
      tabIndex={-1}
      className="page-layer"
      inert={covered || leaving}
      data-covered={covered}
      data-movement={route && (leaving ? 'leaving' : 'entering')}
    >
      {children}
    </section>
  )
}

/** Whether the page around an element is on its way in or out, or is just being covered. */
export const isPageMoving = (element: Element): boolean =>
  (element.closest('.page-layer')?.getAnimations() ?? []).length > 0

/** Moves a sheet or drawer back to its place if the user has dragged it away but it refuses to close. */
function moveBack(sheet: HTMLElement | null): void {
  if (!sheet?.style.transform) return
  sheet.style.transition = 'transform 200ms'
  sheet.style.transform = 'translate(0, 0)'
  const backdrop = sheet.parentElement?.querySelector<HTMLElement>('.MuiBackdrop-root')
  if (backdrop) backdrop.style.opacity = '1'
}

/**
 * The side of the screen from which sheets and drawers come. In right-to-left languages, left and right are swapped.
 */
const sides = { sheet: 'bottom', topSheet: 'top', drawer: 'left' } as const

/** Sets the accessible name of the surrounding dialog, sheet or panel from its content. */
function NamedByContent({ surfaceId }: { surfaceId: string }) {
  useLayoutEffect(() => nameByContent(document.getElementById(surfaceId)), [surfaceId])
  return null
}

const both = { coming: reaction, going: reaction }
/**
 * How many milliseconds a second tap at the same place is ignored after a route has opened (`coming`) or closed
 * (`going`). Short or absent where people tap quickly on purpose: going back several times, or the first entry of a
 * menu.
 */
const covers: Record<RouteKind, { coming?: number; going?: number }> = {
  page: { coming: doubleTap },
  panel: { going: reaction },
  dialog: both,
  sheet: both,
  topSheet: both,
  drawer: both,
  mode: {},
}

interface RouteLayerProps {
  route: Route
  covered: boolean
  leaving: boolean
  protect: (view: ReactNode) => ReactNode
}

function RouteLayer({ route, covered, leaving, protect }: RouteLayerProps) {
  const navigator = useNavigator()
  const [content] = useState(() => protect(route.build()))
  const { kind } = route
  // Dialogs and sheets are drawn above all pages. So they are hidden while a later page covers them, but their content
  // stays mounted.
  const isShown = !leaving && (kind === 'page' || !covered)
  useLayoutEffect(() => {
    const pause = covers[kind][isShown ? 'coming' : 'going']
    if (pause) coverFinger(pause, isShown && kind === 'dialog')
  }, [kind, isShown])
  // If the element that opened the route is gone, it cannot get the focus back. Then the page in front gets it.
  useFocusAfterwards()
  const isRightToLeft = useTheme().direction === 'rtl'
  useEffect(() => {
    // Under a page, a dialog or sheet is hidden already, so it closes without an animation.
    if (leaving && covered && route.kind !== 'page') navigator.remove(route)
  }, [navigator, route, leaving, covered])
  if (route.kind === 'page') {
    return (
      <PageLayer covered={covered} route={route}>
        {content}
      </PageLayer>
    )
  }
  const surfaceId = `surface-${route.id}`
  const surface = {
    open: isShown,
    // If this were true, the page below would get the focus while it is still `aria-hidden`, and the next dialogs would
    // no longer hide it from screen readers.
    closeAfterTransition: false,
    // While a dialog or sheet closes, taps go to what is below it.
    style: isShown ? undefined : ({ pointerEvents: 'none' } as const),
    keepMounted: true,
    onClose: (_: object, reason?: string) => {
      const isTapBeside = reason === 'backdropClick'
      // In whichever way the surface is being closed, calls the refusals first, which may ask the user.
      if (route.refusesBack) return moveBack(document.getElementById(surfaceId))
      if (!isTapBeside || route.dismissible) navigator.close(route)
    },
  }
  const transition = {
    // Without `appear`, drawers would open without an animation.
    appear: !route.standsAtOnce,
    onExited: () => {
      if (route.leaving) navigator.remove(route)
    },
  }
  const paper = { id: surfaceId, role: 'dialog', 'aria-modal': true, 'aria-label': route.label }
  const named = (
    <>
      {content}
      {!route.label && <NamedByContent surfaceId={surfaceId} />}
    </>
  )
  switch (route.kind) {
    case 'dialog':
      return (
        <Dialog {...surface} slotProps={{ transition, paper }}>
          {named}
        </Dialog>
      )
    case 'sheet':
    case 'topSheet':
    case 'drawer':
      return (
        <SwipeableDrawer
          {...surface}
          anchor={sides[route.kind]}
          onOpen={() => {}}
          disableSwipeToOpen
          slotProps={{ transition, paper }}
        >
          {named}
        </SwipeableDrawer>
      )
    case 'mode':
      return null
    case 'panel': {
      const { anchor } = route
      const corner = { vertical: 'top', horizontal: isRightToLeft ? 'right' : 'left' } as const
      const place =
        !anchor || anchor instanceof Element
          ? { anchorEl: anchor, anchorOrigin: corner, transformOrigin: corner }
          : {
              anchorReference: 'anchorPosition' as const,
              anchorPosition: anchor,
              transformOrigin: anchor.corner,
            }
      return (
        <Popover {...surface} {...place} slotProps={{ transition, paper }}>
          {named}
        </Popover>
      )
    }
  }
}
