/** The SQL expressions that identify a message in the query around the condition. */
export interface MessageInSql {
  readonly account: string
  readonly peer: string
  readonly messageId: string
  readonly orderKey: string
  /** True for a timed message. Without it, deletions that apply only to timed messages are ignored. */
  readonly timed?: string
}

/**
 * Returns an SQL condition that is true for a message that this device must not show: it was deleted, was removed
 * because it had expired, or is in the part of the conversation that was cleared. Every query for visible messages
 * contains `AND NOT ${hiddenMessageSql(…)}`. The condition has no parameters to bind.
 */
export function hiddenMessageSql({ account, peer, messageId, orderKey, timed }: MessageInSql): string {
  const deletedIfTimed = timed ? ` OR (${timed} AND deleted.deleted=3)` : ''
  return `(${messageId} IS NOT NULL AND (
    EXISTS (SELECT 1 FROM chat_local_message_delete deleted
      WHERE deleted.account_id=${account} AND deleted.peer_id=${peer}
        AND deleted.message_id=${messageId} AND (deleted.deleted IN (1,2)${deletedIfTimed}))
    OR ${historyHidesSql({ account, peer, orderKey })}))`
}

/** Returns an SQL condition that is true for a position in the part of the conversation that was cleared. */
export function historyHidesSql({
  account,
  peer,
  orderKey,
}: Pick<MessageInSql, 'account' | 'peer' | 'orderKey'>): string {
  return `EXISTS (SELECT 1 FROM chat_local_clear cleared
      WHERE cleared.account_id=${account} AND cleared.peer_id=${peer} AND cleared.order_key>=${orderKey})`
}

/** The message of a row of `private_messages`. */
export const messageOfRow: MessageInSql = {
  account: 'private_messages.user_account_id',
  peer: `CASE WHEN private_messages.sender_id=private_messages.user_account_id
    THEN private_messages.receiver_id ELSE private_messages.sender_id END`,
  messageId: 'private_messages.message_id',
  orderKey: 'private_messages.server_order_key',
}
