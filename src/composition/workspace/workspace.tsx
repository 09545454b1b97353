import { ComingSoon, ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { WorkspaceRouteBuilder } from '@/presentation/features/workspace/routing/workspace_route_builder'

/** Memberships in sports: joining, choosing, renewing. */
export const workspace: Subsystem = {
  register(services) {
    services.set(WorkspaceRouteBuilder, {
      buildHome: () => <ComingSoon />,
      buildOnboarding: () => <ComingSoonPage />,
    })
  },
}
