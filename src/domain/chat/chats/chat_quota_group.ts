/** The server limits each kind of traffic by itself: a pause for one does not hold up the others. */
export type ChatQuotaGroup = 'send' | 'receipts' | 'sync'
