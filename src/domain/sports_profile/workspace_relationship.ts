import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** The order matters: if both relationships allow something, the viewer is offered the first. */
const workspaceRequestTypes = ['coaching', 'student'] as const

/** What another user is or would be to the viewer: their coach (`coaching`), or their athlete (`student`). */
export type WorkspaceRequestType = (typeof workspaceRequestTypes)[number]

/** The other user's role in a relationship of this type. */
export const roleIn = (type: WorkspaceRequestType): WorkspaceRoleType =>
  type === 'coaching' ? 'mentor' : 'member'

export const relationshipStatuses = [
  'none',
  'outgoingPending',
  'incomingPending',
  'active',
  'rejected',
  'cancelled',
  'unavailable',
] as const

export type WorkspaceRelationshipStatus = (typeof relationshipStatuses)[number]

/** The relationship of the viewer and another user in one sport, as coach and athlete. */
export interface WorkspaceRelationship {
  readonly status: WorkspaceRelationshipStatus
  readonly requestedAt: Date | null
  /** The id of the open request, or of the last one. */
  readonly requestId: string | null
  /** Null unless the two work together. */
  readonly relationshipId: string | null
  /** Whether the service accepts a new request; null if it has not said. */
  readonly sendAllowed: boolean | null
}

export type WorkspaceRelationships = Readonly<Record<WorkspaceRequestType, WorkspaceRelationship>>

export const relationshipOf = (
  status: WorkspaceRelationshipStatus,
  rest: Partial<WorkspaceRelationship> = {},
): WorkspaceRelationship => ({
  requestedAt: null,
  requestId: null,
  relationshipId: null,
  sendAllowed: null,
  ...rest,
  status,
})

const isOpen = ({ status }: WorkspaceRelationship): boolean =>
  status === 'outgoingPending' || status === 'incomingPending' || status === 'active'

/** Whether the viewer can send a new request. After a rejection, only if the service explicitly allows it. */
function canSendRequest(relationship: WorkspaceRelationship): boolean {
  const { status, sendAllowed } = relationship
  if (status === 'unavailable' || isOpen(relationship)) return false
  return sendAllowed ?? status !== 'rejected'
}

/** What the viewer can do: nothing, send a request, or act on an open request or an active relationship. */
export type WorkspaceRelationshipDecision =
  | { readonly stage: 'none' }
  | {
      readonly stage: 'request' | 'outgoingPending' | 'incomingPending' | 'active'
      readonly type: WorkspaceRequestType
      readonly relationship: WorkspaceRelationship
    }

interface RelationshipSituation {
  isSelf: boolean
  /** The relationships to consider: both, or only the one that belongs to the role that the page shows. */
  relationships: Partial<WorkspaceRelationships>
  /** The other user's roles in this sport, or only the one that the page shows. */
  targetRoles: ReadonlySet<WorkspaceRoleType>
  /** The roles in which the viewer has an active membership in this sport. */
  viewerRoles: ReadonlySet<WorkspaceRoleType>
}

export const SportsWorkspaceRelationshipPolicy = {
  /**
   * Returns an open request or relationship if there is one; otherwise a rejected request that can be repeated;
   * otherwise what the roles allow.
   */
  decide({
    isSelf,
    relationships,
    targetRoles,
    viewerRoles,
  }: RelationshipSituation): WorkspaceRelationshipDecision {
    if (isSelf) return { stage: 'none' }
    const known = workspaceRequestTypes.flatMap((type) => {
      const relationship = relationships[type]
      return relationship ? { type, relationship } : []
    })
    for (const { type, relationship } of known) {
      const { status } = relationship
      if (status === 'outgoingPending' || status === 'incomingPending' || status === 'active') {
        return { stage: status, type, relationship }
      }
    }

    const fits = (type: WorkspaceRequestType) =>
      type === 'coaching'
        ? viewerRoles.has('member') && targetRoles.has('mentor')
        : viewerRoles.has('mentor') && targetRoles.has('member')
    const repeatable = known.find(
      ({ type, relationship: { status, sendAllowed } }) =>
        status === 'rejected' && sendAllowed === true && fits(type),
    )
    if (repeatable) return { stage: 'request', ...repeatable }

    // If both users are coach and athlete, it is not clear who would coach whom.
    const isAmbiguous = viewerRoles.size > 1 && targetRoles.size !== 1
    const type = isAmbiguous ? undefined : workspaceRequestTypes.find(fits)
    if (!type) return { stage: 'none' }
    const relationship = relationships[type] ?? relationshipOf('none')
    return canSendRequest(relationship) ? { stage: 'request', type, relationship } : { stage: 'none' }
  },
}

/** The latest request that was rejected or cancelled; null if there is none. */
export function latestResolved(relationships: Partial<WorkspaceRelationships>): WorkspaceRelationship | null {
  const time = ({ requestedAt }: WorkspaceRelationship) => requestedAt?.getTime() ?? 0
  return workspaceRequestTypes
    .flatMap((type) => relationships[type] ?? [])
    .filter(({ status }) => status === 'rejected' || status === 'cancelled')
    .reduce<WorkspaceRelationship | null>(
      (latest, each) => (latest && time(latest) >= time(each) ? latest : each),
      null,
    )
}
