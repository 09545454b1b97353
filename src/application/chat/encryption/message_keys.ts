import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'

/** Which keys of a conversation's two users belong together, as one of them sees it. Null stands for the newest key. */
export interface MessageKeys {
  readonly peerUserId: string
  readonly myKeyVersion: number | null
  readonly peerKeyVersion: number | null
}

/** The keys of something sealed that stands in the conversation, be it a message or a quote. */
export function keysOf(
  { accountId, peerId }: Conversation,
  writerId: string,
  sealed: PayloadMessage,
): MessageKeys {
  const { senderKeyVersion, targetKeyVersion } = sealed
  const [myKeyVersion, peerKeyVersion] =
    writerId === accountId ? [senderKeyVersion, targetKeyVersion] : [targetKeyVersion, senderKeyVersion]
  return { peerUserId: peerId, myKeyVersion, peerKeyVersion }
}
