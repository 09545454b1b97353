import { Box, Tab, Tabs, type Theme } from '@mui/material'
import { type RefObject, useEffect, useRef, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { isMediaMessageType, type MediaMessageType, mediaMessageTypes } from '@/domain/media/media_message'
import { useSwipe } from '@/presentation/shared/layout/use_swipe'
import type { ProfileMediaCubit } from './profile_media_cubit'
import { ProfileMediaTab } from './profile_media_tab'

const labels: Record<MediaMessageType, TextKey> = {
  image: 'label.photos',
  video: 'label.videos',
  voice: 'label.voice',
}
const barHeight = 48

interface ProfileMediaTabsProps {
  cubit: ProfileMediaCubit
  /** The element that scrolls the tabs together with the content above them. */
  scroller: RefObject<HTMLElement | null>
}

/** The media messages of a profile, in tabs. The tab bar stays visible when the content above has scrolled away. */
export function ProfileMediaTabs({ cubit, scroller }: ProfileMediaTabsProps) {
  const translate = useTranslate()
  const tabs = useRef<HTMLDivElement>(null)
  const places = useRef(new Map<MediaMessageType, number>())
  const [shown, setShown] = useState<MediaMessageType>('image')
  useEffect(() => {
    if (cubit.state.tabs[shown].status === 'initial') void cubit.load(shown)
  }, [cubit, shown])

  const show = (next: MediaMessageType) => {
    const view = scroller.current
    const top = tabs.current?.offsetTop ?? 0
    if (view) places.current.set(shown, view.scrollTop)
    setShown(next)
    // Restores the scroll position of the tab, but only while the tab bar is at the top: otherwise, the bar would move.
    requestAnimationFrame(() => {
      if (view && view.scrollTop >= top) view.scrollTop = Math.max(top, places.current.get(next) ?? 0)
    })
  }
  const swipe = useSwipe((step) => {
    const next = mediaMessageTypes[mediaMessageTypes.indexOf(shown) + step]
    if (next) show(next)
  })
  return (
    <Box ref={tabs}>
      <Tabs
        value={shown}
        onChange={(_, next: string) => isMediaMessageType(next) && show(next)}
        variant="fullWidth"
        sx={barStyle}
      >
        {mediaMessageTypes.map((type) => (
          <Tab key={type} value={type} label={translate.get(labels[type])} />
        ))}
      </Tabs>
      <Box {...swipe} role="tabpanel" aria-label={translate.get(labels[shown])} sx={panelStyle}>
        <ProfileMediaTab key={shown} type={shown} cubit={cubit} scroller={scroller} />
      </Box>
    </Box>
  )
}

const barStyle = ({ roles }: Theme) => ({
  position: 'sticky',
  zIndex: 1,
  top: 0,
  minHeight: barHeight,
  backgroundColor: roles.surface,
  '& .MuiTab-root': {
    color: roles.onSurfaceVariant,
    '&.Mui-selected': { color: roles.primary, fontWeight: 700 },
  },
  '& .MuiTabs-indicator': { backgroundColor: roles.primary },
})

const panelStyle = {
  // High enough for the tab bar to reach the top of the screen, so that it does not move when a short tab is opened.
  minHeight: `calc(100cqh - ${barHeight}px)`,
} as const
