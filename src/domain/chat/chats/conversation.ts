/** What an account has with one other user, as all that is stored about it is found. */
export interface Conversation {
  readonly accountId: string
  readonly peerId: string
}
