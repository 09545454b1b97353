import type { ReactNode } from 'react'
import { BehaviorSubject, type Observable } from 'rxjs'

/**
 * A page covers everything below it; the others leave the page below them in sight. A mode shows nothing: it only
 * takes the next "back" for itself.
 */
export type RouteKind = 'page' | 'dialog' | 'sheet' | 'topSheet' | 'drawer' | 'panel' | 'mode'

/** A place on the screen, in pixels, and the corner of a panel that stands there. */
export interface PanelPlace {
  readonly left: number
  readonly top: number
  readonly corner: { readonly vertical: 'top' | 'bottom'; readonly horizontal: 'left' | 'right' }
}

export interface RouteOptions {
  kind?: RouteKind
  /** Tells routes apart for observers and guards; needs no other meaning. */
  name?: string
  /** False: a tap beside a dialog or sheet never closes it. */
  dismissible?: boolean
  /** What a screen reader calls a dialog, sheet or panel that shows no title of its own. */
  label?: string
  /** The element or the place at which a panel opens. */
  anchor?: Element | PanelPlace
  /** It takes the place of one just like it, so it does not come in again. */
  standsAtOnce?: boolean
}

/** One entry of the stack. `T` is what it answers; closed by "back" it answers nothing. */
export class Route<T = unknown> {
  readonly kind: RouteKind
  readonly name: string
  readonly label: string | undefined
  /** Whether a tap beside it closes it. */
  readonly dismissible: boolean
  readonly anchor: Element | PanelPlace | undefined
  readonly standsAtOnce: boolean
  readonly result: Promise<T | undefined>
  /** True while a closed route still moves out of sight. */
  leaving = false
  private readonly refusals = new Set<() => boolean>()
  private holds = 0
  private answer: (value: T | undefined) => void = () => {}

  constructor(
    readonly id: number,
    readonly build: () => ReactNode,
    options: RouteOptions = {},
  ) {
    this.kind = options.kind ?? 'page'
    this.name = options.name ?? ''
    this.dismissible = options.dismissible ?? true
    this.label = options.label
    this.anchor = options.anchor
    this.standsAtOnce = options.standsAtOnce ?? false
    this.result = new Promise((resolve) => {
      this.answer = resolve
    })
  }

  complete(value: T | undefined): void {
    this.answer(value)
  }

  /** While `refuse` answers true, "back" does not close the route. Returns the way to lift it. */
  addRefusal(refuse: () => boolean): () => void {
    this.refusals.add(refuse)
    return () => this.refusals.delete(refuse)
  }

  /** Until the returned function is called, its user is at something that "back" may end, but nothing else should. */
  hold(): () => void {
    this.holds++
    return () => {
      this.holds--
    }
  }

  /** Whether nothing should come over it that its user has not asked for. */
  get isHeld(): boolean {
    return this.holds > 0 || this.holdsBack
  }

  /** Whether somebody would have to be asked before it closes; `refusesBack` does ask. */
  get holdsBack(): boolean {
    return this.refusals.size > 0
  }

  /** Whether "back" is refused just now. Who refuses may tell the user why. */
  get refusesBack(): boolean {
    return [...this.refusals].some((refuse) => refuse())
  }
}

/**
 * The stack of pages, dialogs and sheets above the home page. Covered pages stay alive. Usable outside views:
 * guards, push messages and payment returns open pages through the same object.
 */
export class AppNavigator {
  private readonly stack = new BehaviorSubject<readonly Route[]>([])
  private lastId = 0

  /** The open routes, the top one last; emits at once and on each change. */
  readonly routes$: Observable<readonly Route[]> = this.stack.asObservable()

  get routes(): readonly Route[] {
    return this.stack.value
  }

  /** The routes that are not on their way out. */
  get openRoutes(): readonly Route[] {
    return this.routes.filter((route) => !route.leaving)
  }

  /** Opens a route and waits for what it answers. */
  push<T = void>(build: () => ReactNode, options?: RouteOptions): Promise<T | undefined> {
    return this.open<T>(build, options).result
  }

  /** `push` that answers the route itself, for callers that close it from outside. */
  open<T = void>(build: () => ReactNode, options?: RouteOptions): Route<T> {
    const route = new Route<T>(++this.lastId, build, options)
    this.stack.next([...this.routes, route as Route])
    return route
  }

  /** Opens a route in place of the top one, which answers `result` to its own opener. */
  replace<T = void>(
    build: () => ReactNode,
    options?: RouteOptions,
    result?: unknown,
  ): Promise<T | undefined> {
    const replaced = this.openRoutes.at(-1)
    const route = new Route<T>(++this.lastId, build, options)
    // It stays until the new one lies over it: nobody shall see what is below them.
    if (replaced) replaced.leaving = true
    this.stack.next([...this.routes, route as Route])
    replaced?.complete(result)
    return route.result
  }

  /** Closes the top route with an answer. False when only the home page is left. */
  pop(result?: unknown): boolean {
    const top = this.openRoutes.at(-1)
    if (!top) return false
    this.close(top, result)
    return true
  }

  /** What "back" does: closes the top route unless it refuses. False when nothing was closed. */
  back(): boolean {
    const top = this.openRoutes.at(-1)
    if (!top || top.refusesBack) return false
    this.close(top)
    return true
  }

  /** Closes one route wherever it stands; nothing happens when it is closed already. */
  close<T>(route: Route<T>, result?: T): void {
    if (route.leaving || !this.routes.includes(route as Route)) return
    route.complete(result)
    route.leaving = true
    if (route.kind === 'mode') this.remove(route)
    else this.stack.next([...this.routes])
  }

  /**
   * Closes everything above the open route of this name, but not the modes in which that was left. False when there is
   * none, or when something above it holds what would be lost.
   */
  returnTo(name: string): boolean {
    const open = this.openRoutes
    const place = open.findLastIndex((route) => route.name === name)
    const others = open.findIndex(({ kind }, index) => index > place && kind !== 'mode')
    const above = others < 0 ? [] : open.slice(others)
    if (place < 0 || above.some((route) => route.holdsBack)) return false
    for (const route of above.reverse()) this.close(route)
    return true
  }

  /** Takes a route that has moved out of sight off the stack. */
  remove<T>(route: Route<T>): void {
    this.stack.next(this.routes.filter((other) => other !== (route as Route)))
    route.complete(undefined)
  }

  /** Closes everything above the home page, also what refuses "back". */
  popToFirst(): void {
    const closed = this.routes
    if (closed.length === 0) return
    this.stack.next([])
    for (const route of [...closed].reverse()) route.complete(undefined)
  }

  /** Whether the route is on the stack and not on its way out. */
  isOpen(route: Route | null): boolean {
    return this.openRoutes.some((open) => open === route)
  }

  /** Whether a page lies above the route (or the home page), so that nothing of it can be seen. */
  isCovered(route: Route | null): boolean {
    const from = route ? this.routes.indexOf(route) + 1 : 0
    return this.routes.slice(from).some((above) => above.kind === 'page' && !above.leaving)
  }
}
