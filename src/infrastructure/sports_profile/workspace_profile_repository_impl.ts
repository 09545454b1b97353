import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { RelationshipChangedEvent } from '@/domain/sports_profile/relationship_changed_event'
import { RelationshipRequestedEvent } from '@/domain/sports_profile/relationship_requested_event'
import { type SportsProfileEdit, withoutDetails } from '@/domain/sports_profile/sports_workspace_profile'
import {
  type RelationshipRequestsQuery,
  WorkspaceProfileRepository,
} from '@/domain/sports_profile/workspace_profile_repository'
import { roleIn } from '@/domain/sports_profile/workspace_relationship'
import type { RelationshipRemoteDataSource } from './relationship_remote_data_source'
import { requestSeenBy } from './relationship_request_dto'
import { readSportsProfile } from './sports_profile_dto'
import type { SportsProfileRemoteDataSource } from './sports_profile_remote_data_source'

interface Sources {
  profiles: SportsProfileRemoteDataSource
  relationships: RelationshipRemoteDataSource
  users: Pick<UserProfileRepository, 'markDeleted'>
  events: DomainEventPublisher
  guard: Guard
}

export class WorkspaceProfileRepositoryImpl extends WorkspaceProfileRepository {
  constructor(private readonly sources: Sources) {
    super()
  }

  getProfile(userId: string, categoryId: string) {
    return this.run('getProfile', async () => {
      const answer = await this.sources.profiles.getProfile(userId, categoryId)
      if (!answer) return withoutDetails({ userId, categoryId })
      const profile = readSportsProfile({ userId, categoryId })(answer)
      if (profile.isDeleted) await this.sources.users.markDeleted(userId)
      return profile
    })
  }

  getMyProfile(categoryId: string) {
    return this.run('getMyProfile', async () => {
      const userId = AccountContext.currentId
      const answer = await this.sources.profiles.getMyProfile(categoryId)
      return answer && readSportsProfile({ userId, categoryId })(answer)
    })
  }

  upsertProfile(edit: SportsProfileEdit) {
    return this.run('upsertProfile', () => this.sources.profiles.upsertProfile(edit))
  }

  getRequests(query: RelationshipRequestsQuery, page: number) {
    return this.run('getRequests', async () => {
      const viewerId = AccountContext.currentId
      const { items, next } = await this.sources.relationships.getRequests(query, page)
      return { items: items.flatMap((record) => requestSeenBy(viewerId, query, record) ?? []), next }
    })
  }

  sendRelationshipRequest({
    type,
    ...request
  }: Parameters<WorkspaceProfileRepository['sendRelationshipRequest']>[0]) {
    const targetRole = roleIn(type)
    return this.run('sendRelationshipRequest', async () => {
      const relationship = await this.sources.relationships.sendRequest({ ...request, targetRole })
      this.sources.events.publish(new RelationshipRequestedEvent(AccountContext.currentId))
      return relationship
    })
  }

  getRequestAcceptanceStatus(requestId: string) {
    return this.run('getRequestAcceptanceStatus', () =>
      this.sources.relationships.getAcceptanceStatus(requestId),
    )
  }

  acceptRequest(requestId: string, categoryId: string) {
    return this.run('acceptRequest', () =>
      this.telling(categoryId, () => this.sources.relationships.acceptRequest(requestId)),
    )
  }

  rejectRequest(requestId: string) {
    return this.run('rejectRequest', () => this.sources.relationships.rejectRequest(requestId))
  }

  cancelRequest(requestId: string) {
    return this.run('cancelRequest', () => this.sources.relationships.cancelRequest(requestId))
  }

  endRelationship(relationshipId: string, categoryId: string) {
    return this.run('endRelationship', () =>
      this.telling(categoryId, () => this.sources.relationships.endRelationship(relationshipId)),
    )
  }

  /**
   * Announces a change even if the request has failed, because the relationship may have changed all the same, here or
   * elsewhere.
   */
  private async telling(categoryId: string, change: () => Promise<void>): Promise<void> {
    const changed = new RelationshipChangedEvent(AccountContext.currentId, categoryId)
    try {
      await change()
    } finally {
      this.sources.events.publish(changed)
    }
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.sources.guard.runAsync(action, { context: `WorkspaceProfileRepository.${operation}` })
  }
}
