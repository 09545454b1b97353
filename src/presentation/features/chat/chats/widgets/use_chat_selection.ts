import { useCallback, useEffect, useState } from 'react'
import { useIsCovered } from '@/platform/navigation/in_sight'
import { useMode } from '@/platform/navigation/use_mode'
import type { ChatViewModel } from '../models/chat_view_model'

const none: ReadonlySet<string> = new Set()

/**
 * The selected chats. The selection ends when it is empty, with "back", and when another page or tab covers the list.
 */
export function useChatSelection(chats: readonly ChatViewModel[]) {
  const [peerIds, setPeerIds] = useState(none)
  // Some of the selected chats may have left the list meanwhile.
  const selected = chats.filter(({ peerId }) => peerIds.has(peerId))
  const isOn = selected.length > 0
  const end = useCallback(() => setPeerIds(none), [])
  const toggle = useCallback(
    (peerId: string) =>
      setPeerIds((before) => {
        const after = new Set(before)
        if (!after.delete(peerId)) after.add(peerId)
        return after
      }),
    [],
  )
  useMode(isOn, end)
  const isCovered = useIsCovered()
  useEffect(() => {
    if (isCovered) end()
  }, [isCovered, end])
  return { selected, peerIds: isOn ? peerIds : null, toggle, end }
}
