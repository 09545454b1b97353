/*
 * Registers the services for payments and connects them to the running application. `register`
 * describes how the parts are built, from the stored attempts and the remote source up to the use
 * case and the pages. `start` adds the entries to the drawer, waits for memberships after a
 * payment and opens the receipt when the user returns. The return is looked for both when an
 * account becomes ready and when the application resumes.
 */
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { first } from 'rxjs'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { WhileOnScreen } from '@/application/account/while_on_screen'
import { ExternalLinkService } from '@/application/device/external_link_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { awaitMemberships } from '@/application/payments/await_memberships'
import { PaymentReturn } from '@/application/payments/payment_return'
import { PaymentUseCase } from '@/application/payments/payment_use_case'
import { AccountWorkspaces } from '@/application/workspace/account_workspaces'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { ClientInstallationProvider } from '@/domain/device/client_installation_provider'
import { PaymentAttemptRepository } from '@/domain/payments/payment_attempt'
import { PaymentPaidDomainEvent } from '@/domain/payments/payment_paid_domain_event'
import { PaymentRepository } from '@/domain/payments/payment_repository'
import { isActiveAs } from '@/domain/workspace/user_workspace'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { ExternalLinkServiceImpl } from '@/infrastructure/device/external_link_service_impl'
import { CheckoutContextProvider } from '@/infrastructure/payments/checkout_context_provider'
import { PaymentAttemptDao } from '@/infrastructure/payments/payment_attempt_dao'
import { PaymentAttemptRepositoryImpl } from '@/infrastructure/payments/payment_attempt_repository_impl'
import { PaymentRemoteDataSource } from '@/infrastructure/payments/payment_remote_data_source'
import { PaymentRepositoryImpl } from '@/infrastructure/payments/payment_repository_impl'
import { LaunchLink } from '@/platform/links/launch_link'
import { Preferences } from '@/platform/preferences/preferences'
import { DrawerEntries, type DrawerSituation } from '@/presentation/app/navigation/drawer_entries'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import {
  PaymentsRouteBuilder,
  type PurchaseTab,
} from '@/presentation/features/payments/routing/payments_route_builder'
import { openPaymentReturn } from './open_payment_return'

/** The name under which the `ExternalLinkService` for payment pages is registered. */
const paymentLinks = 'payments'

/** Payments, with the pages for orders and receipts. */
export const payments: Subsystem = {
  register(services) {
    // For `addClass`, the arguments after the class name its dependencies, so their order has to
    // match the constructor. `add` takes a function where the construction needs more than that.
    services.addClass(PaymentAttemptDao, AppDatabase)
    services.add(
      PaymentAttemptRepository,
      (get) => new PaymentAttemptRepositoryImpl(get(PaymentAttemptDao), get(Guard)),
    )
    services.add(
      PaymentRemoteDataSource,
      (get) =>
        new PaymentRemoteDataSource(
          get(AppHttpClient),
          new CheckoutContextProvider(get(ClientInstallationProvider), null),
        ),
    )
    services.add(
      PaymentRepository,
      (get) =>
        new PaymentRepositoryImpl(
          get(PaymentRemoteDataSource),
          get(Preferences),
          get(DomainEventPublisher),
          get(Guard),
        ),
    )
    services.add(WhileOnScreen, (get) => new WhileOnScreen(get(AuthStateManager), get(Guard)))
    services.addClass(PaymentReturn, Preferences, LaunchLink)
    // Registered under a name of its own, so that it does not take the place of the general
    // `ExternalLinkService`. The use case below has to look it up with the same name, or it would
    // get the general one.
    services.add(ExternalLinkService, () => new ExternalLinkServiceImpl('payments'), paymentLinks)
    services.add(
      PaymentUseCase,
      (get) =>
        new PaymentUseCase(
          get(PaymentRepository),
          get(PaymentAttemptRepository),
          get(ExternalLinkService, paymentLinks),
          get(PaymentReturn),
          get(WhileOnScreen),
        ),
    )
    // The dynamic import keeps the page components out of the initial load until a route needs
    // them. The names listed below have to match the functions exported by `payment_pages`.
    const pages = services.onFirstUse(() => import('./payment_pages'))
    services.add(PaymentsRouteBuilder, (get) =>
      pages.routes(get, 'buildPurchases', 'buildWorkspaceOrders', 'buildReceipt'),
    )
  },

  start(get) {
    /** If the user is looking at a sport as its coach, the page is about this sport, from the coach's side. */
    const buildPurchases = ({ accountId, workspace }: DrawerSituation, tab: PurchaseTab) => {
      // The check also narrows the type, which is what allows `workspace.categoryId` to be read
      // below. An active coach gets the role `mentor` with the category of the workspace, and
      // anyone else gets `member` with null.
      const isCoach = isActiveAs('mentor', workspace)
      return get(PaymentsRouteBuilder).buildPurchases({
        accountId,
        categoryId: isCoach ? workspace.categoryId : null,
        role: isCoach ? 'mentor' : 'member',
        tab,
      })
    }
    get(DrawerEntries).add(
      {
        place: 'orders',
        title: 'label.workspace_orders',
        icon: ReceiptLongOutlined,
        // The entry is hidden while there is nothing to pay: it is absent with 0 open orders and
        // appears with 1. The entry for purchases below has no such condition.
        isShown: ({ openOrders }) => openOrders > 0,
        build: (situation) => buildPurchases(situation, 'subscriptions'),
      },
      {
        place: 'purchases',
        title: 'earnings.payment_history',
        icon: ReceiptLongOutlined,
        build: (situation) => buildPurchases(situation, 'workouts'),
      },
    )

    const accounts = get(AuthStateManager)
    get(DomainEventStream)
      .on(PaymentPaidDomainEvent)
      .subscribe(({ accountId }) => {
        // Compares with the current user each time it is called, so that the waiting can notice a
        // change of account after the payment.
        const isCurrent = () => accounts.currentUserId === accountId
        void awaitMemberships(get(AccountWorkspaces), accountId, isCurrent)
      })

    // Null means that no account is ready, and then there is nothing to open. Repeated calls do no
    // harm, since `openPaymentReturn` stops when no return is left to take. The guard wraps the
    // whole opening, because nobody awaits its result.
    const comeBack = (accountId: string | null) => {
      if (accountId === null) return
      void get(Guard).runBoundary(() => openPaymentReturn(get, accountId), 'PaymentReturn')
    }
    // The lasting subscription handles each account that becomes ready, including after a later
    // sign-in. On resume, `first()` takes a single value and completes, so that resuming does not
    // pile up subscriptions.
    const { ready$ } = get(AccountNavigationReadiness)
    ready$.subscribe(comeBack)
    // After a payment, the browser may also return to the old window, where the application is still running.
    get(StartupTasks).addOnResume('payments.return', () => ready$.pipe(first()).forEach(comeBack))
  },
}
