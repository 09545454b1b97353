import type { WorkspaceRequestType } from './workspace_relationship'

/** As seen by the viewer; the tabs of the requests stand in this order. */
export const requestDirections = ['incoming', 'outgoing'] as const

export type WorkspaceRequestDirection = (typeof requestDirections)[number]

/** One of the two asks the other to work together in a sport, and has no answer yet. */
export interface WorkspaceRelationshipRequest {
  readonly id: string
  /** The one of the two who is not the viewer. */
  readonly counterpartUserId: string
  /** Empty when the service gave none. */
  readonly counterpartName: string
  readonly categoryId: string
  readonly type: WorkspaceRequestType
  readonly direction: WorkspaceRequestDirection
  readonly requestedAt: Date | null
  readonly message: string
}

/** What has become of a request, and what stands in the way of accepting it. */
export interface RequestAcceptanceStatus {
  readonly requestId: string
  readonly categoryId: string
  readonly studentId: string
  /** The athlete's present coach. */
  readonly currentMentorId: string | null
  readonly status: 'pending' | 'accepted' | 'rejected' | 'cancelled' | 'unavailable'
  /** Whether the needed memberships run. */
  readonly canAccept: boolean
  /** The two work together already. */
  readonly hasActivePair: boolean
}

/** An athlete has one coach in a sport. */
export const isTaken = ({ currentMentorId, hasActivePair }: RequestAcceptanceStatus): boolean =>
  currentMentorId !== null || hasActivePair
