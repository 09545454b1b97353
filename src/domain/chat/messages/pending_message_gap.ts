/** A message of the account that the server has acknowledged. */
export interface GapBound {
  readonly localId: number
  readonly messageId: string
  readonly sentAt: number
  /** The message's position among those to the same receiver that were searched for gaps. */
  readonly rowSeq: number
}

/** Consecutive messages without acknowledgement, given by the nearest acknowledged ones before and after them. */
export interface PendingMessageGap {
  readonly receiverId: string
  readonly start: GapBound | null
  readonly end: GapBound | null
}
