import { animationFrameScheduler, auditTime, filter, fromEvent, merge, Subject } from 'rxjs'
import { type AppGuideId, type AppGuideStep, appGuideCatalog, nextStepOf } from '@/domain/guidance/app_guide'
import { isMotionReduced } from '@/platform/motion/animate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { isPageMoving } from '@/platform/navigation/navigator_view'
import { Cubit } from '@/platform/state_holders/cubit'
import type { AppGuideCubit } from './app_guide_cubit'
import { type Area, type BubblePlace, placeBubble } from './bubble_place'
import { findControl, findGuide, findPartInSight, isSilenceWanted } from './guide_sight'

/** What the guide says just now, and where. */
export interface Tip {
  readonly guide: AppGuideId
  readonly step: AppGuideStep
  readonly index: number
  readonly place: BubblePlace
}

/** In milliseconds. Cheap enough to need no observer, which would slow down every scrolling list. */
const pause = 500
/** So many times the tour looks whether a page with a guide is still coming. */
const patience = 20

const listen = (...names: string[]) =>
  merge(...names.map((name) => fromEvent(window, name, { capture: true, passive: true })))

/**
 * Finds the place for the next tip on the page in front; when in doubt there is none. It looks at once when the user
 * does something, and now and then while there is something left to explain.
 */
export class GuideTour extends Cubit<Tip | null> {
  private readonly pulses = new Subject<void>()
  private pulse: ReturnType<typeof setTimeout> | undefined
  private looksLeft = patience
  /** At which the tip points. */
  private control: HTMLElement | null = null
  /** Its control is brought into sight, once. */
  private nextStep: AppGuideStep | null = null

  /** `screen`: without the bars of the phone; empty while it cannot be seen. */
  constructor(
    private readonly guides: AppGuideCubit,
    private readonly navigator: AppNavigator,
    private readonly screen: () => Area,
  ) {
    super(null)
    const changes = merge(guides.stream, navigator.routes$, listen('click'))
    // A list that scrolls beside the control pays nothing.
    const scrolls = listen('scroll').pipe(
      filter(({ target }) => target instanceof Node && target.contains(this.control)),
    )
    const moves = merge(scrolls, listen('resize', 'focusin', 'focusout')).pipe(
      filter(() => this.state !== null),
    )
    // Frames are drawn only while the application can be seen.
    const looks = merge(changes, moves, this.pulses).pipe(auditTime(0, animationFrameScheduler))
    this.own(looks.subscribe(() => this.look()))
    this.own(
      changes.subscribe(() => {
        this.looksLeft = patience
      }),
    )
    this.own(() => clearTimeout(this.pulse))
    // Held or tapped: whoever has used the control needs no explanation any more. A finger that scrolls is not lifted.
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
