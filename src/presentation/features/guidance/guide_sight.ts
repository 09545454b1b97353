import { type AppGuideId, type AppGuideStep, appGuideCatalog } from '@/domain/guidance/app_guide'
import { type Area, intersection } from './bubble_place'

/** In pixels: how much of a control has to be visible, so that users recognise it. */
const leastInSight = 24
/** In pixels: the tour points only at the top of a control that is taller than this. */
const tall = 100
const topOfTall = 48

/** Excludes elements on covered or closing pages and on hidden tabs: all of them are inert. */
const inFront = ':not([inert] *)'
const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector + inFront)]

/**
 * Returns the guide of the visible page, and the steps whose controls this page does not have; null without a guide.
 */
export function findGuide(): { guide: AppGuideId; without: readonly string[] } | null {
  const { guidePage: guide, guideWithout = '' } = find('[data-guide-page]').at(-1)?.dataset ?? {}
  return isGuide(guide) ? { guide, without: guideWithout.split(' ') } : null
}

const isGuide = (name = ''): name is AppGuideId => name in appGuideCatalog

/** Whether the tour has to wait, because the user is typing or a view has asked for it with `guideSilence`. */
export function isSilenceWanted(): boolean {
  return document.activeElement?.matches(':read-write') || find('[data-guide-silence]').length > 0
}

export const findControl = (step: AppGuideStep): HTMLElement | undefined =>
  find(`[data-guide-step="${step}"]`)[0]

/** Returns the part of a control to point at; null if too little of the control is visible, or something covers it. */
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
