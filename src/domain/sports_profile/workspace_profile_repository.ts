import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type {
  RequestAcceptanceStatus,
  WorkspaceRelationshipRequest,
  WorkspaceRequestDirection,
} from './relationship_request'
import type { SportsProfileEdit, SportsWorkspaceProfile } from './sports_workspace_profile'
import type { WorkspaceRelationship, WorkspaceRequestType } from './workspace_relationship'

export interface RelationshipRequestsQuery {
  readonly categoryId: string
  /** The viewer's own role. */
  readonly role: WorkspaceRoleType
  readonly direction: WorkspaceRequestDirection
}

/** Sports profiles, requests between coaches and athletes, and their relationships. Needs an `AccountContext`. */
export abstract class WorkspaceProfileRepository {
  abstract getProfile(userId: string, categoryId: string): Promise<Result<SportsWorkspaceProfile>>
  /** The account's own profile; null if it has not written one yet. */
  abstract getMyProfile(categoryId: string): Promise<Result<SportsWorkspaceProfile | null>>
  abstract upsertProfile(edit: SportsProfileEdit): Promise<Result<void>>

  /** The pending requests. Pages are numbered from 1. */
  abstract getRequests(
    query: RelationshipRequestsQuery,
    page: number,
  ): Promise<Result<Page<WorkspaceRelationshipRequest, number>>>
  abstract sendRelationshipRequest(request: {
    targetUserId: string
    categoryId: string
    type: WorkspaceRequestType
  }): Promise<Result<WorkspaceRelationship>>
  abstract getRequestAcceptanceStatus(requestId: string): Promise<Result<RequestAcceptanceStatus>>
  abstract acceptRequest(requestId: string, categoryId: string): Promise<Result<void>>
  abstract rejectRequest(requestId: string): Promise<Result<void>>
  abstract cancelRequest(requestId: string): Promise<Result<void>>
  abstract endRelationship(relationshipId: string, categoryId: string): Promise<Result<void>>
}
