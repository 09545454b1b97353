/** What an account has with one other user, as all that is stored about it is found. */
export interface Conversation {
  readonly accountId: string
  readonly peerId: string
}

/** The same whichever of its two users reads it; notifications of a chat carry it too. */
export function conversationKeyOf({ accountId, peerId }: Conversation): string {
  // By character codes, as everywhere else; a locale would sort in its own way.
  return [accountId, peerId].sort().join('_')
}
