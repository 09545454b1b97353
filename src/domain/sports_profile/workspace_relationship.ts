import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** In this order they decide what can be done. */
const workspaceRequestTypes = ['coaching', 'student'] as const

/** What another user is or would be to the viewer: their coach (`coaching`), or their athlete (`student`). */
export type WorkspaceRequestType = (typeof workspaceRequestTypes)[number]

/** As what the other one takes part in it. */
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

/** How the viewer and another user stand in one sport, as coach and athlete. */
export interface WorkspaceRelationship {
  readonly status: WorkspaceRelationshipStatus
  readonly requestedAt: Date | null
  /** The open request, or the last one. */
  readonly requestId: string | null
  /** There is one while they work together. */
  readonly relationshipId: string | null
  /** Whether the service takes a new request; null when it has not said. */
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

/** Whoever was rejected asks again only when the service says so. */
function canSendRequest(relationship: WorkspaceRelationship): boolean {
  const { status, sendAllowed } = relationship
  if (status === 'unavailable' || isOpen(relationship)) return false
  return sendAllowed ?? status !== 'rejected'
}

/** What the viewer can do about a relationship, or nothing. */
export type WorkspaceRelationshipDecision =
  | { readonly stage: 'none' }
  | {
      readonly stage: 'request' | 'outgoingPending' | 'incomingPending' | 'active'
      readonly type: WorkspaceRequestType
      readonly relationship: WorkspaceRelationship
    }

interface RelationshipSituation {
  isSelf: boolean
  /** Those in question: all, or that of the role which is shown. */
  relationships: Partial<WorkspaceRelationships>
  /** What the other user is in this sport. */
  targetRoles: ReadonlySet<WorkspaceRoleType>
  /** As what the viewer may act there. */
  viewerRoles: ReadonlySet<WorkspaceRoleType>
}

export const SportsWorkspaceRelationshipPolicy = {
  /** What is open comes first, then what may be asked again after a refusal, then what the roles allow. */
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

    // Two who are both coach and athlete could mean either.
    const isAmbiguous = viewerRoles.size > 1 && targetRoles.size !== 1
    const type = isAmbiguous ? undefined : workspaceRequestTypes.find(fits)
    if (!type) return { stage: 'none' }
    const relationship = relationships[type] ?? relationshipOf('none')
    return canSendRequest(relationship) ? { stage: 'request', type, relationship } : { stage: 'none' }
  },
}

/** What was refused or withdrawn last. */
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
