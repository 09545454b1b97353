import type { AppGuideId, AppGuideStep } from '@/domain/guidance/app_guide'

/** What views tell the guide. It looks for these marks by itself; views know nothing else of it. */

/** On the control that a step explains: `<Button {...guideStep('chats.create')}>`. */
export const guideStep = (step: AppGuideStep) => ({ 'data-guide-step': step })

interface GuidePage {
  /** What the guide explains has been loaded. */
  isReady?: boolean
  /** Steps for which there is nothing here to point at. They are passed over; all others are waited for. */
  without?: readonly AppGuideStep[]
}

/** On any element of a page that a guide explains. Of several, the last one in the document holds. */
export const guidePage = (guide: AppGuideId, { isReady = true, without = [] }: GuidePage = {}) => ({
  'data-guide-page': guide,
  'data-guide-without': without.join(' '),
  ...guideSilence(!isReady),
})

/** On any element, while the user does something there during which nobody wants advice. */
export const guideSilence = (isWanted: boolean) => ({ 'data-guide-silence': isWanted || undefined })
