/** What has been shown already: the same event can come as a push message and over the live connection. */
export abstract class NotificationReceipts {
  /** True for the first one who wants to show the event to the account. */
  abstract claimDisplay(accountId: string, eventId: string): Promise<boolean>
  /** Whether the account has this chat message. */
  abstract hasMessage(accountId: string, messageId: string): Promise<boolean>
}
