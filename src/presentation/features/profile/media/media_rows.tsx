import { Box } from '@mui/material'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { DecryptedMessageResult } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { MediaMessageType } from '@/domain/media/media_message'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { PictureTile } from './picture_tile'
import type { ProfileMediaCubit } from './profile_media_cubit'
import { VoiceTile } from './voice_tile'

/** In pixels: the next page is loaded when less than this is left below the screen. */
const readAhead = 500
const columns = 3
const gap = 4
const voiceHeight = 84

interface MediaRowsProps {
  type: MediaMessageType
  messages: readonly DecryptedMessageResult[]
  cubit: ProfileMediaCubit
  scroller: RefObject<HTMLElement | null>
}

/** A virtualized list with three pictures or videos, or one voice message, in each row. */
export function MediaRows({ type, messages, cubit, scroller }: MediaRowsProps) {
  const [place, top] = useTopIn(scroller)
  const rows = type === 'voice' ? messages.map((message) => [message]) : inRowsOf(columns, messages)

  const look = () => {
    const { current: view } = scroller
    const left = view ? view.scrollHeight - view.scrollTop - view.clientHeight : 0
    // After a failure, the retry button loads the page.
    if (left <= readAhead && cubit.state.tabs[type].status === 'loaded') void cubit.load(type)
  }
  const latest = useRef(look)
  latest.current = look
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new page may leave room for the next one
  useEffect(() => latest.current(), [messages.length])

  return (
    <Box ref={place} sx={{ padding: type === 'voice' ? '8px 16px' : `${gap}px` }}>
      <Virtualizer
        scrollRef={scroller}
        startMargin={top}
        // An estimate, which makes the list high enough at once to restore its scroll position.
        itemSize={type === 'voice' ? voiceHeight : ((scroller.current?.clientWidth ?? 0) - gap) / columns}
        onScroll={look}
      >
        {rows.map((row) => (
          <Box key={row[0]?.message.id} sx={type === 'voice' ? voiceRowStyle : pictureRowStyle}>
            {row.map(({ message }) =>
              type === 'voice' ? (
                <VoiceTile key={message.id} message={message} cubit={cubit} />
              ) : (
                <PictureTile key={message.id} message={message} cubit={cubit} />
              ),
            )}
          </Box>
        ))}
      </Virtualizer>
    </Box>
  )
}

function inRowsOf<T>(length: number, items: readonly T[]): T[][] {
  return Array.from({ length: Math.ceil(items.length / length) }, (_, row) =>
    items.slice(row * length, (row + 1) * length),
  )
}

/** Returns a ref for an element, and the current distance of the element from the top of the scrolled content. */
function useTopIn(scroller: RefObject<HTMLElement | null>): [RefObject<HTMLDivElement | null>, number] {
  const element = useRef<HTMLDivElement>(null)
  const [top, setTop] = useState(0)
  useLayoutEffect(() => {
    const measure = () => {
      if (!element.current || !scroller.current) return
      const { top: below } = element.current.getBoundingClientRect()
      setTop(Math.round(below - scroller.current.getBoundingClientRect().top + scroller.current.scrollTop))
    }
    measure()
    const observer = new ResizeObserver(measure)
    for (const part of scroller.current?.children ?? []) observer.observe(part)
    return () => observer.disconnect()
  }, [scroller])
  return [element, top]
}

const pictureRowStyle = {
  display: 'grid',
  gridTemplateColumns: `repeat(${columns}, 1fr)`,
  gap: `${gap}px`,
  paddingBottom: `${gap}px`,
} as const

const voiceRowStyle = { paddingBottom: '8px' } as const
