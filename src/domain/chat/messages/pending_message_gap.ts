/** A message of the account that the server has acknowledged. */
export interface GapBound {
  readonly localId: number
  readonly messageId: string
  readonly sentAt: number
  /** Its place among the newest messages to the same receiver. */
  readonly rowSeq: number
}

/** Messages sent one after the other whose acknowledgements never came, between the nearest ones that have theirs. */
export interface PendingMessageGap {
  readonly receiverId: string
  readonly start: GapBound | null
  readonly end: GapBound | null
}
