/** Kinds of traffic with rate limits of their own: a pause for one kind does not hold up the others. */
export type ChatQuotaGroup = 'send' | 'receipts' | 'sync'
