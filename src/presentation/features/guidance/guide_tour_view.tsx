/*
 * Connects the logic of the tour with its bubble. `GuideTour` emits a tip or null, and a tip is
 * rendered as a bubble, whose taps go back to the tour or to the cubit of the guides. The layer
 * serves twice: it holds the bubble, and its rectangle is the area in which bubbles are placed.
 */
import { Box } from '@mui/material'
import { useRef } from 'react'
import { createPortal } from 'react-dom'
import { useTranslate } from '@/core/texts/translate'
import { appGuideCatalog } from '@/domain/guidance/app_guide'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import type { AppGuideCubit } from './app_guide_cubit'
import { GuideBubble } from './guide_bubble'
import { GuideTour } from './guide_tour'

/** Shows the guided tour above all pages. Everything around its bubble can still be used. */
export function GuideTourView({ guides }: { guides: AppGuideCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const screen = useRef<HTMLDivElement>(null)
  // The layer is measured whenever a place is sought, so a resized window counts. Before it is
  // mounted, the empty rectangle leaves no control in sight and thus no tip.
  const tour = useOwned(
    () => new GuideTour(guides, navigator, () => screen.current?.getBoundingClientRect() ?? new DOMRect()),
  )
  const tip = useCubitState(tour)
  const failure = useCubitState(guides, (state) => state.failure)
  // The live region stays mounted without a tip, because screen readers announce changes inside an
  // existing one. The key gives each step a new bubble, which plays its entry animation again.
  return createPortal(
    <Box
      ref={screen}
      id="guide-tour"
      aria-live="polite"
      style={{
        inset:
          'env(safe-area-inset-top) env(safe-area-inset-right) env(safe-area-inset-bottom) env(safe-area-inset-left)',
      }}
      sx={{ position: 'fixed', zIndex: 1, pointerEvents: 'none' }}
    >
      {tip && (
        <GuideBubble
          key={tip.step}
          place={tip.place}
          text={translate.get(`guide.target.${tip.step}`)}
          step={tip.index}
          stepCount={appGuideCatalog[tip.guide].length}
          errorText={failure?.guide === tip.guide ? translate.get(failure.errorKey) : undefined}
          onNext={() => tour.goOn(tip)}
          onClose={() => void guides.dismiss(tip.guide, tip.index)}
          onRetry={guides.retry}
        />
      )}
    </Box>,
    document.body,
  )
}
