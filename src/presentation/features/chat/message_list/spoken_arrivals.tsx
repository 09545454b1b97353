import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { VisuallyHidden } from '@/presentation/shared/layout/visually_hidden'
import { describeMessage } from '@/presentation/shared/messages/describe_message'
import type { ListedChat } from './listed_chat'

/** Says what has just come to whoever listens instead of reading. */
export function SpokenArrivals({ chat, peerName }: { chat: ListedChat; peerName: string }) {
  const translate = useTranslate()
  const newest = useCubitState(chat, ({ messages }) => messages.find(({ isMine }) => !isMine) ?? null)
  const known = useRef(newest?.localId ?? 0)
  const isNew = newest !== null && newest.localId > known.current
  const text = newest?.decryptionStatus === 'success' && !newest.isCovered ? newest.payload.content : ''
  return (
    <VisuallyHidden>
      <span role="status">
        {/* The same words twice are two messages. */}
        {isNew && (
          <span key={newest.localId}>{`${peerName}: ${describeMessage(newest.type, text, translate)}`}</span>
        )}
      </span>
    </VisuallyHidden>
  )
}
