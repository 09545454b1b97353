import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'

/** Which keys of a conversation's two users belong together, as one of them sees it. Null stands for the newest key. */
export interface MessageKeys {
  readonly peerUserId: string
  readonly myKeyVersion: number | null
  readonly peerKeyVersion: number | null
}

export const newestKeys = (peerUserId: string): MessageKeys => ({
  peerUserId,
  myKeyVersion: null,
  peerKeyVersion: null,
})

/** Stands for the receiver's key in a message that is sealed for its writer alone. */
const noReceiver = 0

/** A new message waits sealed like this until its receiver's key is here. It never leaves the device so. */
export const keysOfWriter = (accountId: string): MessageKeys => ({
  peerUserId: accountId,
  myKeyVersion: null,
  peerKeyVersion: noReceiver,
})

export const isForWriter = ({ targetKeyVersion }: PayloadMessage): boolean => targetKeyVersion === noReceiver

/** The keys of something sealed that stands in the conversation, be it a message or a quote. */
export function keysOf(
  { accountId, peerId }: Conversation,
  writerId: string,
  sealed: PayloadMessage,
): MessageKeys {
  const { senderKeyVersion, targetKeyVersion } = sealed
  if (writerId === accountId && isForWriter(sealed))
    return { ...keysOfWriter(accountId), myKeyVersion: senderKeyVersion }
  const [myKeyVersion, peerKeyVersion] =
    writerId === accountId ? [senderKeyVersion, targetKeyVersion] : [targetKeyVersion, senderKeyVersion]
  return { peerUserId: peerId, myKeyVersion, peerKeyVersion }
}
