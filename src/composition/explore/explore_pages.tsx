import { forAccount } from '@/core/context/account_context'
import { SearchRepository } from '@/domain/explore/search_repository'
import { GeographyRepository } from '@/domain/profile/geography_repository'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ExploreCubit } from '@/presentation/features/explore/explore_cubit'
import { ExploreView } from '@/presentation/features/explore/explore_view'
import { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'

export const buildExplore = (get: Lookup, accountId: string) => (
  <ExploreView
    accountId={accountId}
    createCubit={() =>
      new ExploreCubit(accountId, {
        search: forAccount(accountId, get(SearchRepository)),
        getDirectory: () => forAccount(accountId, get(WorkspaceRepository)).getDirectory(),
        createPlaceChoice: () => new PlaceChoiceCubit(get(GeographyRepository)),
      })
    }
  />
)
