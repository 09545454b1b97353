import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'

/** The versions of the two users' keys with which something is encrypted. Null stands for the newest key. */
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

/** The version that stands for the receiver's key in a message that is encrypted for its writer alone. */
const noReceiver = 0

/** The keys for a new message while its receiver's key is missing here. It is encrypted again before it is sent. */
export const keysOfWriter = (accountId: string): MessageKeys => ({
  peerUserId: accountId,
  myKeyVersion: null,
  peerKeyVersion: noReceiver,
})

export const isForWriter = ({ targetKeyVersion }: PayloadMessage): boolean => targetKeyVersion === noReceiver

/** Returns the keys with which a message or a quote of the conversation is encrypted. */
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
