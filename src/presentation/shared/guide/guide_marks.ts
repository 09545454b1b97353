import type { AppGuideId, AppGuideStep } from '@/domain/guidance/app_guide'

/** Attributes that mark what the guided tour explains. The tour finds them itself; views know nothing else of it. */

/** For the control that a step explains: `<Button {...guideStep('chats.create')}>`. */
export const guideStep = (step: AppGuideStep) => ({ 'data-guide-step': step })

interface GuidePage {
  /** Whether everything that the tour explains here has been loaded. */
  isReady?: boolean
  /** Steps whose control is not on this page now. The tour skips them, and waits for the controls of all others. */
  without?: readonly AppGuideStep[]
}

/** For any element of a page that the tour explains. If there are several, the last one in the document counts. */
export const guidePage = (guide: AppGuideId, { isReady = true, without = [] }: GuidePage = {}) => ({
  'data-guide-page': guide,
  'data-guide-without': without.join(' '),
  ...guideSilence(!isReady),
})

/** For any element, while the user is doing something there that the tour should not interrupt. */
export const guideSilence = (isWanted: boolean) => ({ 'data-guide-silence': isWanted || undefined })
