import { styled } from '@mui/material/styles'
import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { useClose } from '@/platform/navigation/navigator_view'
import { VisuallyHidden } from '@/presentation/shared/layout/visually_hidden'
import { ZoomableView } from '@/presentation/shared/pictures/zoomable_view'
import { BlackPage } from './black_page'
import { PullAway } from './pull_away'

export interface GalleryItem {
  readonly id: number | string
  /** The size of the picture; 0 if it is unknown. */
  readonly width: number
  readonly height: number
  /** The picture. It fills a frame of this shape, which is as large as the page allows. */
  readonly view: ReactNode
}

interface FullScreenImageGalleryProps {
  items: readonly GalleryItem[]
  initialId: GalleryItem['id']
  /** Called for each picture that comes into sight, also the first one. */
  onShown?: (id: GalleryItem['id']) => void
}

/**
 * Shows pictures on a page of their own, where users turn from one to the next and zoom in. The page closes when the
 * picture in sight is removed from `items`.
 */
export function FullScreenImageGallery({ items, initialId, onShown }: FullScreenImageGalleryProps) {
  const translate = useTranslate()
  const close = useClose()
  const pages = useRef<HTMLDivElement>(null)
  const [shownId, setShownId] = useState(initialId)
  const index = items.findIndex(({ id }) => id === shownId)
  const isGone = index < 0

  const latest = useRef({ close, onShown })
  latest.current = { close, onShown }
  useEffect(() => {
    if (isGone) latest.current.close()
    else latest.current.onShown?.(shownId)
  }, [isGone, shownId])

  // Keeps the same picture in sight when others are added or removed.
  const order = items.map(({ id }) => id).join()
  const place = useRef(index)
  place.current = index
  useLayoutEffect(() => {
    if (order) pages.current?.children[place.current]?.scrollIntoView({ behavior: 'instant' })
  }, [order])

  const follow = () => {
    const { scrollLeft = 0, clientWidth = 1 } = pages.current ?? {}
    // `scrollLeft` is negative in a right-to-left layout.
    const shown = items[Math.round(Math.abs(scrollLeft) / clientWidth)]
    if (shown) setShownId(shown.id)
  }
  const title =
    items.length > 1 && !isGone ? (
      localDigits(`${index + 1} / ${items.length}`, translate.language)
    ) : (
      <VisuallyHidden>{translate.get('label.image')}</VisuallyHidden>
    )
  return (
    <BlackPage title={title}>
      <Pages ref={pages} onScroll={follow}>
        {items.map(({ id, width, height, view }, at) => (
          <div key={id}>
            {Math.abs(at - index) <= 1 && (
              <PullAway onPulledAway={() => close()}>
                <ZoomableView maxScale={3} doubleTapScale={2} isLeft={at !== index}>
                  <div className="page">
                    <div style={shapeOf(width, height)}>{view}</div>
                  </div>
                </ZoomableView>
              </PullAway>
            )}
          </div>
        ))}
      </Pages>
    </BlackPage>
  )
}

function shapeOf(width: number, height: number): CSSProperties {
  if (!(width > 0 && height > 0)) return { width: '100%', height: '100%' }
  return { width: `min(100cqw, 100cqh * ${width / height})`, aspectRatio: width / height }
}

const Pages = styled('div')({
  display: 'flex',
  height: '100%',
  overflowX: 'auto',
  overflowY: 'hidden',
  scrollSnapType: 'x mandatory',
  scrollbarWidth: 'none',
  '& > div': {
    flex: 'none',
    width: '100%',
    height: '100%',
    scrollSnapAlign: 'start',
    scrollSnapStop: 'always',
  },
  '& .page': { height: '100%', display: 'grid', placeItems: 'center', containerType: 'size' },
  '& .page > div': { position: 'relative' },
})
