import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

/** What the menu offers. Whoever cannot swipe answers from here. */
export type MenuAction = 'reply' | PerformMessageActionType

/** These end in the composer, or at the peer's. */
const needsWriting: readonly MenuAction[] = ['reply', 'edit', 'retry']

/** What can be done with a message, in the order of the menu. Nothing can be written where one of the two is blocked. */
export function actionsFor(message: PrivateMessageViewModel, canWrite = true): MenuAction[] {
  const actions = allActionsFor(message)
  return canWrite ? actions : actions.filter((action) => !needsWriting.includes(action))
}

function allActionsFor(message: PrivateMessageViewModel): MenuAction[] {
  const { isMine, type, messageId, decryptionStatus } = message
  const isText = type === 'text'
  const actions = isMine ? ownActions(message, isText && decryptionStatus === 'success') : []
  if (!isMine) {
    actions.push('delete')
    if (canReport(message)) actions.push('report')
  }
  if (messageId) actions.unshift('reply')
  if (isText) actions.push('copy')
  return actions
}

function ownActions({ status }: PrivateMessageViewModel, isEditable: boolean): MenuAction[] {
  switch (status) {
    case 'sending':
      return ['cancelSending']
    case 'sentToServer':
      // It has left: nobody can stop it any more, nor name it to the service yet.
      return []
    case 'failed':
      return ['retry', 'delete']
    default:
      return isEditable ? ['edit', 'delete'] : ['delete']
  }
}

/** What the user has received, and can see: a timed file only once it was opened. */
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
