/** Remembers what was shown, because the same event can come as a push message and over the live connection. */
export abstract class NotificationReceipts {
  /**
   * Returns true to the first caller, who may then show the event to the account, and false to others in the next days.
   */
  abstract claimDisplay(accountId: string, eventId: string): Promise<boolean>
  /** Whether this chat message is stored for the account. */
  abstract hasMessage(accountId: string, messageId: string): Promise<boolean>
}
