/*
 * Carries relationship requests through their life on the fitness service: listing, sending,
 * answering, cancelling and finally ending the relationship. Sending is the delicate step, so it
 * goes through `makeOnce`, which gets one function to send the request and another to find it
 * among the outgoing ones. That search reuses `getRequests`, page by page. Answers are turned into
 * objects by the readers of the DTO module.
 */
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { RequestAcceptanceStatus } from '@/domain/sports_profile/relationship_request'
import type { RelationshipRequestsQuery } from '@/domain/sports_profile/workspace_profile_repository'
import { relationshipOf, type WorkspaceRelationship } from '@/domain/sports_profile/workspace_relationship'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { findOnPages, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import {
  readAcceptanceStatus,
  readRelationshipRecord,
  readRelationshipRecords,
} from './relationship_request_dto'

const requestsInPage = 20

/** Handles requests between coaches and athletes, and ends their relationships. */
export class RelationshipRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  /** The first page is 1. */
  async getRequests({ categoryId, role, direction }: RelationshipRequestsQuery, page: number) {
    const isIncoming = direction === 'incoming'
    const response = await this.http.get(fitnessService`sports/relationship-requests`, {
      query: {
        categoryId,
        incomingOnly: isIncoming,
        role,
        outgoingOnly: !isIncoming,
        page,
        pageSize: requestsInPage,
      },
    })
    // These records are not filtered, although some may not match the query; `requestSeenBy` sorts
    // them out. The length below has to be that of the unfiltered page.
    const items = response.read(readRelationshipRecords)
    // A full page suggests that another one follows: 20 records on page 3 give 4, and 19 give
    // null. If the total is a multiple of 20, one more, empty page is read.
    return { items, next: items.length === requestsInPage ? page + 1 : null }
  }

  async sendRequest(request: {
    targetUserId: string
    categoryId: string
    targetRole: WorkspaceRoleType
  }): Promise<WorkspaceRelationship> {
    const { targetUserId, categoryId, targetRole } = request
    // The name combines target, category and role, so requests that differ in one of these count
    // as separate changes.
    const { id, requestedAt } = await this.changes.makeOnce({
      name: `relationship/${targetUserId}/${categoryId}/${targetRole}`,
      wanted: request,
      isPersonal: false,
      send: async () => {
        const response = await this.http.post(fitnessService`sports/relationship-requests`, {
          ifUnanswered: 'leaveOpen',
          body: { ...request, message: null },
        })
        return response.read(readRelationshipRecord)
      },
      // Looks for the pending request that an earlier attempt may have created. Requests with
      // another status are passed over, so an old rejected one isn't mistaken for it.
      find: () => {
        // The query wants the sender's own role, which is the opposite of the target's: whoever
        // asks a mentor is listed as a member.
        const role = targetRole === 'mentor' ? 'member' : 'mentor'
        return findOnPages(
          1,
          (page) => this.getRequests({ categoryId, role, direction: 'outgoing' }, page),
          (one) => (one.receiverId === targetUserId && one.status === 'pending' ? one : null),
        )
      },
    })
    // Only the ID and the time come from the service. The relationship is "outgoingPending" in
    // either case, whether the request was just sent or found.
    return relationshipOf('outgoingPending', { requestId: id, requestedAt })
  }

  async getAcceptanceStatus(requestId: string): Promise<RequestAcceptanceStatus> {
    const response = await this.http.get(
      fitnessService`sports/relationship-requests/${requestId}/acceptance-status`,
    )
    return response.read(readAcceptanceStatus)
  }

  async acceptRequest(requestId: string): Promise<void> {
    // The answer's content is not read, so the caller learns only whether the call succeeded. The
    // same holds for rejecting and cancelling.
    await this.http.post(fitnessService`sports/relationship-requests/${requestId}/accept`, {
      ifUnanswered: 'leaveOpen',
    })
  }

  async rejectRequest(requestId: string): Promise<void> {
    await this.http.post(fitnessService`sports/relationship-requests/${requestId}/reject`, {
      ifUnanswered: 'leaveOpen',
    })
  }

  async cancelRequest(requestId: string): Promise<void> {
    await this.http.post(fitnessService`sports/relationship-requests/${requestId}/cancel`, {
      ifUnanswered: 'leaveOpen',
    })
  }

  /** Also succeeds if the relationship has ended already. */
  async endRelationship(relationshipId: string): Promise<void> {
    const address = fitnessService`sports/relationships/${relationshipId}/end`
    // May be sent again, unlike the calls above, because a repeat that finds the relationship
    // already ended counts as a success too.
    await nullWhenMissing(this.http.post(address, { ifUnanswered: 'sendAgain' }))
  }
}
