/** A page of the server's list of conversations, by the run that asks for them and the cursor that it was asked with. */
export interface MetadataPageRequest {
  readonly accountId: string
  readonly sessionId: string
  /** Null for the first page. */
  readonly requestCursor: string | null
}

export interface MetadataPage extends MetadataPageRequest {
  readonly conversations: readonly ConversationHead[]
  readonly nextCursor: string | null
  readonly hasMore: boolean
}

/** A conversation that has changed on the server. */
export interface ConversationHead {
  readonly peerId: string
  readonly updatedAt: number | null
}
