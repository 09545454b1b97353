import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'
import { AppGuideCenterPage } from '@/presentation/features/guidance/app_guide_center_page'
import { AppGuideCubit } from '@/presentation/features/guidance/app_guide_cubit'
import { GuideTourView } from '@/presentation/features/guidance/guide_tour_view'

export const buildTour = (get: Lookup) => <GuideTourView guides={get(AppGuideCubit)} />

export const buildCenter = (get: Lookup) => (
  <AppGuideCenterPage
    guides={get(AppGuideCubit)}
    openBackup={() => void get(AppNavigator).push(() => get(SecurityRouteBuilder).buildBackup())}
  />
)
