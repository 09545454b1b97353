import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { Spoken } from '@/presentation/shared/layout/spoken'
import { describeMessage } from '@/presentation/shared/messages/describe_message'
import type { MessageListChat } from './message_list_chat'

/** Announces new messages of the peer to screen readers. */
export function SpokenArrivals({ chat, peerName }: { chat: MessageListChat; peerName: string }) {
  const translate = useTranslate()
  const newest = useCubitState(chat, ({ messages }) => messages.find(({ isMine }) => !isMine) ?? null)
  const known = useRef(newest?.localId ?? 0)
  const isNew = newest !== null && newest.localId > known.current
  const text = newest?.decryptionStatus === 'success' && !newest.isCovered ? newest.payload.content : ''
  return (
    <Spoken news={newest?.localId}>
      {isNew && `${peerName}: ${describeMessage(newest.type, text, translate)}`}
    </Spoken>
  )
}
