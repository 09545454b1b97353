import { animationFrameScheduler, auditTime, filter, fromEvent, merge, Subject } from 'rxjs'
import { type AppGuideId, type AppGuideStep, appGuideCatalog, nextStepOf } from '@/domain/guidance/app_guide'
import { isMotionReduced } from '@/platform/motion/animate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { isPageMoving } from '@/platform/navigation/navigator_view'
import { Cubit } from '@/platform/state_holders/cubit'
import type { AppGuideCubit } from './app_guide_cubit'
import { type Area, type BubblePlace, placeBubble } from './bubble_place'
import { findControl, findGuide, findPartInSight, isSilenceWanted } from './guide_sight'

/** The explanation that is shown now, and its place. */
export interface Tip {
  readonly guide: AppGuideId
  readonly step: AppGuideStep
  readonly index: number
  readonly place: BubblePlace
}

/** In milliseconds, between two looks at the page. Observing it instead would slow down every scrolling list. */
const pause = 500
/** How many more times the tour looks for a guide if there is none, because the page may still be loading. */
const patience = 20

const listen = (...names: string[]) =>
  merge(...names.map((name) => fromEvent(window, name, { capture: true, passive: true })))

/**
 * Finds the next control to explain on the visible page, and the place for its bubble. The state is null if there is
 * none, or if the bubble would disturb the user. Looks at the page after each tap and change of pages, for example, and
 * regularly while something is left to explain.
 */
export class GuideTour extends Cubit<Tip | null> {
  private readonly pulses = new Subject<void>()
  private pulse: ReturnType<typeof setTimeout> | undefined
  private looksLeft = patience
  /** The control at which the tip points. */
  private control: HTMLElement | null = null
  /** The step after the one that the user has just completed. Its control is scrolled into view, but only once. */
  private nextStep: AppGuideStep | null = null

  /** `screen` returns the area between the phone's system bars; an empty one if it is not rendered. */
  constructor(
    private readonly guides: AppGuideCubit,
    private readonly navigator: AppNavigator,
    private readonly screen: () => Area,
  ) {
    super(null)
    const changes = merge(guides.stream, navigator.routes$, listen('click'))
    // Ignores elements that do not contain the control: their scrolling does not move it.
    const scrolls = listen('scroll').pipe(
      filter(({ target }) => target instanceof Node && target.contains(this.control)),
    )
    const moves = merge(scrolls, listen('resize', 'focusin', 'focusout')).pipe(
      filter(() => this.state !== null),
    )
    // Waits for the next frame. There are none while the application is in the background.
    const looks = merge(changes, moves, this.pulses).pipe(auditTime(0, animationFrameScheduler))
    this.own(looks.subscribe(() => this.look()))
    this.own(
      changes.subscribe(() => {
        this.looksLeft = patience
      }),
    )
    this.own(() => clearTimeout(this.pulse))
    // Users who have tapped or held the control need no explanation of it any more. If they scroll instead, the browser
    // sends `pointercancel`, not `pointerup`.
    let pressed: Tip | null = null
    this.own(
      listen('pointerdown').subscribe(({ target }) => {
        pressed = target instanceof Element && isOn(target, this.state) ? this.state : null
      }),
    )
    this.own(listen('pointerup').subscribe(() => pressed && this.goOn(pressed)))
  }

  readonly goOn = ({ guide, index }: Tip): void => {
    this.nextStep = appGuideCatalog[guide][index + 1] ?? null
    void this.guides.advance(guide, index)
  }

  private look(): void {
    const found = this.find()
    this.emit(typeof found === 'object' ? found : null)
    clearTimeout(this.pulse)
    if (found === 'nothing' && this.looksLeft-- <= 0) return
    this.pulse = setTimeout(() => this.pulses.next(), pause)
  }

  private find(): Tip | 'later' | 'nothing' {
    const top = this.navigator.routes.findLast(({ kind }) => kind !== 'mode')
    const page = top && (top.kind !== 'page' || top.leaving) ? null : findGuide()
    if (!page) return 'nothing'
    const { guide } = page
    const { requested, progress, failure } = this.guides.state
    if (requested !== null && requested !== guide) return 'nothing'
    if (requested) this.guides.arrive()
    const reached = progress[guide]
    if (!reached) {
      if (failure?.guide === guide) return 'nothing'
      void this.guides.open(guide)
      return 'later'
    }
    const step = nextStepOf(guide, reached)
    if (!step) return 'nothing'
    if (isSilenceWanted()) return 'later'
    const index = reached.step
    if (page.without.includes(step)) {
      void this.guides.advance(guide, index)
      return 'later'
    }
    const place = this.findPlace(step)
    return place ? { guide, step, index, place } : 'later'
  }

  private findPlace(step: AppGuideStep): BubblePlace | null {
    const control = findControl(step)
    if (!control || isPageMoving(control)) return null
    this.control = control
    if (step === this.nextStep) {
      this.nextStep = null
      control.scrollIntoView({ block: 'nearest', behavior: isMotionReduced() ? 'instant' : 'smooth' })
    }
    const screen = this.screen()
    const part = findPartInSight(control, screen)
    return part && placeBubble(part, screen)
  }
}

const isOn = (element: Element, tip: Tip | null): boolean =>
  tip !== null && element.closest(`[data-guide-step="${tip.step}"]`) !== null
