import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { forAccount } from '@/core/context/account_context'
import { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PaymentsRouteBuilder } from '@/presentation/features/payments/routing/payments_route_builder'
import { WorkspaceOnboardingPage } from '@/presentation/features/workspace/onboarding/workspace_onboarding_page'
import { WorkspaceOrderCubit } from '@/presentation/features/workspace/onboarding/workspace_order_cubit'
import type { WorkspaceOnboardingRoute } from '@/presentation/features/workspace/routing/workspace_route_builder'

export function buildOnboarding(get: Lookup, { accountId, role, categoryId }: WorkspaceOnboardingRoute) {
  const createCubit = () =>
    new WorkspaceOrderCubit({
      orders: forAccount(accountId, get(WorkspaceRepository)),
      role,
      categoryId,
      onOrdered: () => void get(AccountWorkspaces).ordered(accountId),
    })
  return (
    <WorkspaceOnboardingPage
      accountId={accountId}
      role={role}
      createCubit={createCubit}
      buildOrders={(requestId) => get(PaymentsRouteBuilder).buildWorkspaceOrders({ accountId, requestId })}
    />
  )
}
