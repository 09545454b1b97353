/** The conversation between an account and one other user. All that is stored about it is found by these two ids. */
export interface Conversation {
  readonly accountId: string
  readonly peerId: string
}

/** Returns a key that is the same for both users. Notifications of a chat contain it, too. */
export function conversationKeyOf({ accountId, peerId }: Conversation): string {
  // Sorts by character codes, so that the key is the same everywhere. A locale could lead to another order.
  return [accountId, peerId].sort().join('_')
}
