import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { Subsystems } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { SportsProfileActionsRepository } from '@/domain/sports_profile/sports_profile_actions'
import { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { RelationshipRemoteDataSource } from '@/infrastructure/sports_profile/relationship_remote_data_source'
import { SportsProfileActionsRemoteDataSource } from '@/infrastructure/sports_profile/sports_profile_actions_remote_data_source'
import { SportsProfileRemoteDataSource } from '@/infrastructure/sports_profile/sports_profile_remote_data_source'
import { WorkspaceProfileRepositoryImpl } from '@/infrastructure/sports_profile/workspace_profile_repository_impl'

export function register(services: Subsystems): void {
  services.add(
    WorkspaceProfileRepository,
    (get) =>
      new WorkspaceProfileRepositoryImpl({
        profiles: new SportsProfileRemoteDataSource(get(AppHttpClient)),
        relationships: new RelationshipRemoteDataSource(get(AppHttpClient), get(OpenChanges)),
        users: get(UserProfileRepository),
        events: get(DomainEventPublisher),
        guard: get(Guard),
      }),
  )
  services.add(SportsProfileActionsRepository, (get) =>
    guarded(
      'SportsProfileActionsRepository',
      new SportsProfileActionsRemoteDataSource(get(AppHttpClient)),
      get(Guard),
    ),
  )
}
