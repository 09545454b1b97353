import { type AppGuideId, type AppGuideStep, appGuideCatalog } from '@/domain/guidance/app_guide'
import { type Area, intersection } from './bubble_place'

/** In pixels: with less of it in sight, nobody knows what is meant. */
const leastInSight = 24
/** Of a taller control, its top is pointed at. */
const tall = 100
const topOfTall = 48

/** What is covered, on a tab that is not chosen, or on its way out is inert. */
const inFront = ':not([inert] *)'
const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector + inFront)]

/** The guide of the page in front, with the steps that have no place there. */
export function findGuide(): { guide: AppGuideId; without: readonly string[] } | null {
  const { guidePage: guide, guideWithout = '' } = find('[data-guide-page]').at(-1)?.dataset ?? {}
  return isGuide(guide) ? { guide, without: guideWithout.split(' ') } : null
}

const isGuide = (name = ''): name is AppGuideId => name in appGuideCatalog

/** Whether the user is busy, or something moves. */
export function isSilenceWanted(): boolean {
  return document.activeElement?.matches(':read-write') || find('[data-guide-silence]').length > 0
}

export const findControl = (step: AppGuideStep): HTMLElement | undefined =>
  find(`[data-guide-step="${step}"]`)[0]

/** Where to point at a control; null when too little of it can be seen, or something lies over it. */
export function findPartInSight(control: HTMLElement, screen: Area): Area | null {
  const whole = control.getBoundingClientRect()
  let part = intersection(whole, screen)
  for (let around = control.parentElement; around; around = around.parentElement) {
    if (getComputedStyle(around).overflow !== 'visible') {
      part = intersection(part, around.getBoundingClientRect())
    }
  }
  const [width, height] = [part.right - part.left, part.bottom - part.top]
  if (width <= 0 || height <= 0) return null
  if (width < Math.min(whole.width, leastInSight) || height < Math.min(whole.height, leastInSight))
    return null
  if (height > tall) part = { ...part, bottom: part.top + topOfTall }
  const top = document.elementFromPoint((part.left + part.right) / 2, (part.top + part.bottom) / 2)
  return top && (control.contains(top) || top.contains(control)) ? part : null
}
