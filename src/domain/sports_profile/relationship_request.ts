import type { WorkspaceRequestType } from './workspace_relationship'

/** The directions of requests, seen from the viewer. They are in the order of the tabs on the page of requests. */
export const requestDirections = ['incoming', 'outgoing'] as const

export type WorkspaceRequestDirection = (typeof requestDirections)[number]

/** A pending request from a coach to an athlete, or the other way round, to work together in a sport. */
export interface WorkspaceRelationshipRequest {
  readonly id: string
  /** The user who sent the request to the viewer, or who received it from the viewer. */
  readonly counterpartUserId: string
  /** Empty when the service gave none. */
  readonly counterpartName: string
  readonly categoryId: string
  readonly type: WorkspaceRequestType
  readonly direction: WorkspaceRequestDirection
  readonly requestedAt: Date | null
  readonly message: string
}

/** The state of a request, and what may prevent its acceptance. */
export interface RequestAcceptanceStatus {
  readonly requestId: string
  readonly categoryId: string
  readonly studentId: string
  /** The athlete's present coach. */
  readonly currentMentorId: string | null
  readonly status: 'pending' | 'accepted' | 'rejected' | 'cancelled' | 'unavailable'
  /** Whether the request can be accepted. False if, for example, a required membership is not active. */
  readonly canAccept: boolean
  /** Whether this athlete and this coach already work together. */
  readonly hasActivePair: boolean
}

/** Whether the athlete already has a coach in the sport. Only one is allowed. */
export const isTaken = ({ currentMentorId, hasActivePair }: RequestAcceptanceStatus): boolean =>
  currentMentorId !== null || hasActivePair
