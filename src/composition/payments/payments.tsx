import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { PaymentsRouteBuilder } from '@/presentation/features/payments/routing/payments_route_builder'

/** Paying, and what was paid. */
export const payments: Subsystem = {
  register(services) {
    services.set(PaymentsRouteBuilder, {
      buildPurchases: () => <ComingSoonPage />,
      buildWorkspaceOrders: () => <ComingSoonPage />,
      buildReceipt: () => <ComingSoonPage />,
    })
  },
}
