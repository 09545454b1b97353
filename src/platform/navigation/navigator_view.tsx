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

/** While its user is at something, no update takes them away from the view's page. */
export function useRouteHold(isHeld: boolean): void {
  const route = useRoute()
  useEffect(() => (isHeld ? route?.hold() : undefined), [route, isHeld])
}

interface NavigatorViewProps {
  navigator: AppNavigator
  home: ReactNode
  /** Goes around what each route shows, so that a view that fails takes no other one with it. */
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
  /** None for the home page, which neither comes nor goes. */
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

/** Whether the page around an element is on its way in or out. */
export const isPageMoving = (element: Element): boolean =>
  (element.closest('.page-layer')?.getAnimations() ?? []).length > 0

/** A sheet that stays would otherwise stand where the finger has let go of it. */
function moveBack(sheet: HTMLElement | null): void {
  if (!sheet?.style.transform) return
  sheet.style.transition = 'transform 200ms'
  sheet.style.transform = 'translate(0, 0)'
  const backdrop = sheet.parentElement?.querySelector<HTMLElement>('.MuiBackdrop-root')
  if (backdrop) backdrop.style.opacity = '1'
}

/** Where sheets and drawers come from. */
const sides = { sheet: 'bottom', topSheet: 'top', drawer: 'left' } as const

/** Gives the surface around it the name that stands in it. */
function NamedByContent({ surfaceId }: { surfaceId: string }) {
  useLayoutEffect(() => nameByContent(document.getElementById(surfaceId)), [surfaceId])
  return null
}

const both = { coming: reaction, going: reaction }
/** For how long a second tap does nothing. People go back again and again, and know a menu's first entry. */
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
  // What floats would lie above a page that covers it; it steps back instead, with its content alive.
  const isShown = !leaving && (kind === 'page' || !covered)
  useLayoutEffect(() => {
    const pause = covers[kind][isShown ? 'coming' : 'going']
    if (pause) coverFinger(pause, isShown && kind === 'dialog')
  }, [kind, isShown])
  // What has opened it may be gone as well.
  useFocusAfterwards()
  const isRightToLeft = useTheme().direction === 'rtl'
  useEffect(() => {
    // Under a page it is out of sight already and has no way to go.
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
    // Else the page below would get the focus while it is still hidden from screen readers, and be hidden no more.
    closeAfterTransition: false,
    // What it lays bare can be touched at once.
    style: isShown ? undefined : ({ pointerEvents: 'none' } as const),
    keepMounted: true,
    onClose: (_: object, reason?: string) => {
      const isTapBeside = reason === 'backdropClick'
      // Who refuses may ask, whichever way it was.
      if (route.refusesBack) return moveBack(document.getElementById(surfaceId))
      if (!isTapBeside || route.dismissible) navigator.close(route)
    },
  }
  const transition = {
    // Drawers would otherwise stand there at once.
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
