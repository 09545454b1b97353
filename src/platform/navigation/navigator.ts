import type { ReactNode } from 'react'
import { BehaviorSubject, type Observable } from 'rxjs'

/**
 * A page covers everything below it; with the other kinds, the page below stays visible. A mode shows nothing: it only
 * handles the next "back".
 */
export type RouteKind = 'page' | 'dialog' | 'sheet' | 'topSheet' | 'drawer' | 'panel' | 'mode'

/** A point on the screen, in pixels, and the corner of the panel that is placed there. */
export interface PanelPlace {
  readonly left: number
  readonly top: number
  readonly corner: { readonly vertical: 'top' | 'bottom'; readonly horizontal: 'left' | 'right' }
}

export interface RouteOptions {
  kind?: RouteKind
  /** Identifies the route for `returnTo`, and for code that checks whether a certain page is open. */
  name?: string
  /** False: a tap beside a dialog or sheet never closes it. */
  dismissible?: boolean
  /** The accessible name of a dialog, sheet or panel that shows no title. */
  label?: string
  /** The element or the place at which a panel opens. */
  anchor?: Element | PanelPlace
  /** Opens a dialog, sheet, drawer or panel without an animation, because it replaces one that looks the same. */
  standsAtOnce?: boolean
}

/** One entry of the stack. `T` is the type of its result, which is undefined if "back" closes the route. */
export class Route<T = unknown> {
  readonly kind: RouteKind
  readonly name: string
  readonly label: string | undefined
  /** Whether a tap beside the dialog or sheet closes it. */
  readonly dismissible: boolean
  readonly anchor: Element | PanelPlace | undefined
  readonly standsAtOnce: boolean
  readonly result: Promise<T | undefined>
  /** True once the route was closed or replaced. It stays on the stack until it is out of sight. */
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

  /** While `refuse` returns true, "back" does not close the route. Returns a function that removes the refusal. */
  addRefusal(refuse: () => boolean): () => void {
    this.refusals.add(refuse)
    return () => this.refusals.delete(refuse)
  }

  /**
   * Marks the route as busy until the returned function is called: "back" may end what the user is doing there, but
   * nothing else should interrupt it.
   */
  hold(): () => void {
    this.holds++
    return () => {
      this.holds--
    }
  }

  /** Whether something is going on here, such as a workout, or the saving of a form. */
  get isBusy(): boolean {
    return this.holds > 0
  }

  /** Whether the user should not be interrupted here, by an update of the application, for example. */
  get isHeld(): boolean {
    return this.isBusy || this.holdsBack
  }

  /** Whether the route may refuse to close. Only `refusesBack` finds out, which may ask the user. */
  get holdsBack(): boolean {
    return this.refusals.size > 0
  }

  /** Whether the route refuses "back" now. Calls the refusals, which may show the user why. */
  get refusesBack(): boolean {
    return [...this.refusals].some((refuse) => refuse())
  }
}

/**
 * The stack of pages, dialogs and sheets above the home page. Covered pages stay alive. Usable outside views:
 * notifications and payment returns, for example, open pages through the same object.
 */
export class AppNavigator {
  private readonly stack = new BehaviorSubject<readonly Route[]>([])
  private lastId = 0

  /**
   * All routes on the stack, the top one last, including closed ones that still move out of sight. Emits at once and on
   * each change.
   */
  readonly routes$: Observable<readonly Route[]> = this.stack.asObservable()

  get routes(): readonly Route[] {
    return this.stack.value
  }

  /** The routes that have not been closed. */
  get openRoutes(): readonly Route[] {
    return this.routes.filter((route) => !route.leaving)
  }

  /** Whether the user should not be interrupted on one of the open routes. */
  get isHeld(): boolean {
    return this.openRoutes.some((route) => route.isHeld)
  }

  /**
   * Returns a function that tells after an await whether the top route is still the same. If not, a page or question
   * that the user asked for before should not open any more: it would cover what they have gone on to.
   */
  rememberTop(): () => boolean {
    const top = this.openRoutes.at(-1)
    return () => this.openRoutes.at(-1) === top
  }

  /** Opens a route and returns its result once it is closed. */
  push<T = void>(build: () => ReactNode, options?: RouteOptions): Promise<T | undefined> {
    return this.open<T>(build, options).result
  }

  /** Like `push`, but returns the route itself, for callers that may have to close it. */
  open<T = void>(build: () => ReactNode, options?: RouteOptions): Route<T> {
    const route = new Route<T>(++this.lastId, build, options)
    this.stack.next([...this.routes, route as Route])
    return route
  }

  /** Opens a route in place of the top one, whose opener gets `result`. */
  replace<T = void>(
    build: () => ReactNode,
    options?: RouteOptions,
    result?: unknown,
  ): Promise<T | undefined> {
    const replaced = this.openRoutes.at(-1)
    const route = new Route<T>(++this.lastId, build, options)
    // The old route stays until the new one covers it. Otherwise the page below would be visible for a moment.
    if (replaced) replaced.leaving = true
    this.stack.next([...this.routes, route as Route])
    replaced?.complete(result)
    return route.result
  }

  /** Closes the top route with a result. Returns false if only the home page is left. */
  pop(result?: unknown): boolean {
    const top = this.openRoutes.at(-1)
    if (!top) return false
    this.close(top, result)
    return true
  }

  /** Handles "back": closes the top route unless it refuses. Returns false if nothing was closed. */
  back(): boolean {
    const top = this.openRoutes.at(-1)
    if (!top || top.refusesBack) return false
    this.close(top)
    return true
  }

  /** Closes a route, wherever it is in the stack. Does nothing if it is already closed. */
  close<T>(route: Route<T>, result?: T): void {
    if (route.leaving || !this.routes.includes(route as Route)) return
    route.complete(result)
    route.leaving = true
    if (route.kind === 'mode') this.remove(route)
    else this.stack.next([...this.routes])
  }

  /**
   * Closes everything above the open route of this name, except for modes that belong to it. Closes nothing and returns
   * false if there is no such route, or if the user should not be interrupted on one above it.
   */
  returnTo(name: string): boolean {
    const open = this.openRoutes
    const place = open.findLastIndex((route) => route.name === name)
    const others = open.findIndex(({ kind }, index) => index > place && kind !== 'mode')
    const above = others < 0 ? [] : open.slice(others)
    if (place < 0 || above.some((route) => route.isHeld)) return false
    for (const route of above.reverse()) this.close(route)
    return true
  }

  /** Removes a route from the stack after it has moved out of sight. */
  remove<T>(route: Route<T>): void {
    this.stack.next(this.routes.filter((other) => other !== (route as Route)))
    route.complete(undefined)
  }

  /** Closes everything above the home page, including routes that refuse "back". */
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

  /** Whether a page covers the route (null for the home page), so that nothing of it can be seen. */
  isCovered(route: Route | null): boolean {
    const from = route ? this.routes.indexOf(route) + 1 : 0
    return this.routes.slice(from).some((above) => above.kind === 'page' && !above.leaving)
  }
}
