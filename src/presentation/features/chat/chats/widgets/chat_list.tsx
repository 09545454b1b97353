import { Box, CircularProgress } from '@mui/material'
import { useCallback, useEffect, useRef } from 'react'
import type { VirtualizerHandle } from 'virtua'
import { EventGateService } from '@/application/socket/event_gate'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '@/presentation/shared/account/use_account_id'
import { useGateState } from '@/presentation/shared/feedback/gate_state_indicator'
import { useHold } from '@/presentation/shared/layout/use_hold'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { useToday } from '@/presentation/shared/pickers/use_today'
import { useStatesInSight } from '@/presentation/shared/presence/use_states_in_sight'
import type { ChatState } from '../chat_state'
import { ChatListItem } from './chat_list_item'
import { peerIdOf, useRowKeys } from './use_row_keys'
import { useSteadyRows } from './use_steady_rows'

interface ChatListProps extends Pick<ChatState, 'chats' | 'busyPeerIds' | 'undecidedPeerIds' | 'hasMore'> {
  /** Null while nothing is being selected. */
  selected: ReadonlySet<string> | null
  onTap: (peerId: string) => void
  /** A long press, or what replaces it on other devices: see `useHold`. */
  onHold: (peerId: string) => void
  onEndNear: () => void
}

/** In pixels from the end. The next chats are loaded here, so that even fast scrolling does not reach the end. */
const readAhead = 2500

/** The conversations as a virtualized list: only rows in or near the visible area are rendered. */
export function ChatList({
  chats,
  busyPeerIds,
  undecidedPeerIds,
  hasMore,
  selected,
  onTap,
  onHold,
  onEndNear,
}: ChatListProps) {
  const list = useRef<VirtualizerHandle>(null)
  const today = useToday()
  const isConnected = useGateState(useService(EventGateService), useAccountId() ?? '') === 'open'
  const { rows, settle, meant, touches } = useSteadyRows(chats, list, selected !== null)
  const peerIds = rows.map(({ peerId }) => peerId)
  const { rows: scroller, tabStop, mounted, ...keys } = useRowKeys(peerIds, list)

  const hold = useHold((event) => {
    event.preventDefault()
    const touched = peerIdOf(event.target)
    const peerId = touched && meant(touched)
    if (peerId && !busyPeerIds.has(peerId)) onHold(peerId)
  })
  const tap = useRef(onTap)
  tap.current = (touched) => {
    const peerId = meant(touched)
    if (peerId) onTap(peerId)
  }
  const tapRow = useCallback((peerId: string) => tap.current(peerId), [])

  const latest = useRef(peerIds)
  latest.current = peerIds
  const findInSight = useCallback(() => {
    const { current: view } = list
    if (!view) return []
    const last = view.findItemIndex(view.scrollOffset + view.viewportSize)
    return latest.current.slice(view.findItemIndex(view.scrollOffset), last + 1)
  }, [])
  const askForStates = useStatesInSight(findInSight)
  const rest = () => {
    askForStates()
    settle()
  }

  const look = () => {
    const { current: view } = list
    if (hasMore && view && view.scrollSize - view.scrollOffset - view.viewportSize < readAhead) onEndNear()
  }
  const lookAgain = useRef(look)
  lookAgain.current = look
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each page, because there may still be room for another one
  useEffect(() => {
    lookAgain.current()
    askForStates()
  }, [chats.length, hasMore, askForStates])

  return (
    <Box
      ref={scroller}
      data-connected={isConnected}
      {...keys}
      {...hold}
      {...touches}
      sx={{ height: '100%', overflow: 'auto', overflowAnchor: 'none', paddingBottom: '88px' }}
    >
      <Virtualizer
        ref={list}
        data={rows}
        bufferSize={700}
        keepMounted={mounted}
        onScroll={look}
        onScrollEnd={rest}
        onResize={look}
      >
        {(chat, index) => (
          <ChatListItem
            key={chat.peerId}
            chat={chat}
            isBusy={busyPeerIds.has(chat.peerId)}
            isUndecided={undecidedPeerIds.has(chat.peerId)}
            isSelected={selected?.has(chat.peerId)}
            isTabStop={index === tabStop}
            today={today}
            onTap={tapRow}
          />
        )}
      </Virtualizer>
      {hasMore && (
        <Box sx={{ display: 'grid', placeItems: 'center', padding: '16px' }}>
          <CircularProgress size={24} />
        </Box>
      )}
    </Box>
  )
}
