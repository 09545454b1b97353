import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

/** An entry of the menu. `reply` is there for users who cannot swipe. */
export type MenuAction = 'reply' | PerformMessageActionType

/** These actions write to the peer: with the composer, or by sending a message again. */
const needsWriting: readonly MenuAction[] = ['reply', 'edit', 'retry']

/** Returns the entries for a message, in the order of the menu. `canWrite` is false while there is no composer. */
export function actionsFor(message: PrivateMessageViewModel, canWrite = true): MenuAction[] {
  const actions = allActionsFor(message)
  return canWrite ? actions : actions.filter((action) => !needsWriting.includes(action))
}

function allActionsFor(message: PrivateMessageViewModel): MenuAction[] {
  const { isMine, type, messageId, decryptionStatus } = message
  const isReadable = type === 'text' && decryptionStatus === 'success'
  const actions = isMine ? ownActions(message, isReadable) : []
  if (!isMine) {
    actions.push('delete')
    if (canReport(message)) actions.push('report')
  }
  if (messageId) actions.unshift('reply')
  if (isReadable) actions.push('copy')
  return actions
}

function ownActions({ status }: PrivateMessageViewModel, isEditable: boolean): MenuAction[] {
  switch (status) {
    case 'sending':
      return ['cancelSending']
    case 'sentToServer':
      // It is too late to cancel the message, and too early to delete it: the server has not given it an id yet.
      return []
    case 'failed':
      return ['retry', 'delete']
    default:
      return isEditable ? ['edit', 'delete'] : ['delete']
  }
}

/** Whether the message can be reported: it was received and is readable, and a timed file was opened. */
export function canReport(message: PrivateMessageViewModel): boolean {
  const { isMine, messageId, decryptionStatus, payload, type, ttlSeconds, seenAt } = message
  return (
    !isMine &&
    message.receiverId === message.userAccountId &&
    Boolean(messageId) &&
    decryptionStatus === 'success' &&
    payload.content.trim() !== '' &&
    (type === 'text' || !ttlSeconds || seenAt !== null)
  )
}
