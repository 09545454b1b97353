import { isUuid } from '@/core/json/is_uuid'
import type { WorkspaceRequestDirection } from '@/domain/sports_profile/relationship_request'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import type { PushNotification } from './push_notification'

/** What a tap on a notification opens. */
export type NotificationDestination =
  /** `appOnly`: no page. The application only comes to the front. */
  | { readonly kind: 'appOnly' | 'inbox' | 'update' }
  | { readonly kind: 'chat'; readonly userId: string }
  | {
      readonly kind: 'requests'
      readonly workspace: UserWorkspace
      readonly requestDirection: WorkspaceRequestDirection
    }
  /** The profile of the coach who has answered an athlete's request. */
  | { readonly kind: 'profile'; readonly workspace: UserWorkspace; readonly userId: string }
  | { readonly kind: 'athletes' | 'home' | 'program'; readonly workspace: UserWorkspace }

const appOnly: NotificationDestination = { kind: 'appOnly' }

/**
 * Returns what a notification opens for an account that has these workspaces: `appOnly` if it does not lead to a page
 * of the account.
 */
export function resolveNotificationDestination(
  notification: PushNotification,
  accountId: string,
  workspaces: readonly UserWorkspace[],
): NotificationDestination {
  const { categoryType, accountId: recipient, navigation } = notification
  if (categoryType === 'broadcast' || (recipient && recipient !== accountId)) return appOnly
  switch (navigation) {
    case 'chatConversation':
      return chatOf(notification, accountId)
    case 'appUpdate':
      return { kind: 'update' }
    case 'systemMessages':
      return { kind: 'inbox' }
    case 'announcements':
      return appOnly
    default:
      return withinWorkspace(notification, accountId, workspaces)
  }
}

function chatOf({ data, targetId }: PushNotification, accountId: string): NotificationDestination {
  const sender = data.senderId?.trim() ?? ''
  const [own, other] = [accountId.toLowerCase(), sender.toLowerCase()]
  const users = targetId.toLowerCase().split('_')
  const isTheirs =
    sender && own !== other && users.length === 2 && users.includes(own) && users.includes(other)
  return isTheirs ? { kind: 'chat', userId: sender } : appOnly
}

function withinWorkspace(
  notification: PushNotification,
  accountId: string,
  workspaces: readonly UserWorkspace[],
): NotificationDestination {
  const { event, navigation, categoryId, workspaceRole: role, targetId, requestDirection } = notification
  const workspace = workspaces.find(
    (one) => one.categoryId.toLowerCase() === categoryId?.toLowerCase() && one.role === role,
  )
  if (!workspace || !targetId) return appOnly

  if (role === 'member' && (event === 'collaborationApproved' || event === 'collaborationRejected')) {
    const userId = notification.counterpartUserId
    const isSomebodyElse = userId && isUuid(userId) && userId !== accountId
    return isSomebodyElse ? { kind: 'profile', workspace, userId } : appOnly
  }
  if (navigation === 'collaborationRequests' && workspace.isActive && requestDirection) {
    return { kind: 'requests', workspace, requestDirection }
  }
  if (navigation === 'athletes' && role === 'mentor' && workspace.isActive)
    return { kind: 'athletes', workspace }
  if (navigation === 'sportsHome') return { kind: 'home', workspace }
  if (navigation === 'trainingProgram' && role === 'member') return { kind: 'program', workspace }
  return appOnly
}
