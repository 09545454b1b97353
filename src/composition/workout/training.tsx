import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import MonitorWeightOutlined from '@mui/icons-material/MonitorWeightOutlined'
import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ReasonsToStay } from '@/application/account/reasons_to_stay'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { NotificationArrivals } from '@/application/notifications/notification_arrivals'
import { WorkoutSyncService } from '@/application/workout/runs/workout_sync_service'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { forAccount } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { MonotonicClock } from '@/domain/device/monotonic_clock'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { PaymentPaidDomainEvent } from '@/domain/payments/payment_paid_domain_event'
import { RelationshipChangedEvent } from '@/domain/sports_profile/relationship_changed_event'
import { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { ServiceClock } from '@/infrastructure/device/service_clock'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { PaidAssignments } from '@/infrastructure/workout/assignments/paid_assignments'
import { PreparedAssignments } from '@/infrastructure/workout/assignments/prepared_assignments'
import { WorkoutAssignmentRemoteDataSource } from '@/infrastructure/workout/assignments/workout_assignment_remote_data_source'
import { DashboardStore } from '@/infrastructure/workout/dashboards/dashboard_store'
import { StoredAnswers } from '@/infrastructure/workout/offline/stored_answers'
import { WorkoutDocumentDao } from '@/infrastructure/workout/offline/workout_document_dao'
import { WorkoutRunRemoteDataSource } from '@/infrastructure/workout/runs/workout_run_remote_data_source'
import { WorkoutRunRepositoryImpl } from '@/infrastructure/workout/runs/workout_run_repository_impl'
import { deviceTime } from '@/platform/calendar/device_time'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { entryAs } from './drawer_entry'
import { buildHome } from './home_pages'
import { workoutPages } from './workout_pages'

/** Training and its records. Results of finished workouts are sent even if no page is open. */
export const training: Subsystem = {
  register(services) {
    services.addClass(WorkoutDocumentDao, AppDatabase)
    services.addClass(DashboardStore, AppDatabase, AuthStateManager, Guard)
    services.add(StoredAnswers, (get) => new StoredAnswers(get(WorkoutDocumentDao), get(Guard)))
    services.addClass(WorkoutAssignmentRemoteDataSource, AppHttpClient, OpenChanges)
    services.addClass(PreparedAssignments, AppDatabase)
    services.add(
      PaidAssignments,
      (get) =>
        new PaidAssignments({
          remote: get(WorkoutAssignmentRemoteDataSource),
          answers: get(StoredAnswers),
          documents: get(WorkoutDocumentDao),
          prepared: get(PreparedAssignments),
          categoriesOf: (accountId) =>
            get(WorkspaceSelectionRepository)
              .getCachedWorkspaces(accountId)
              .flatMap(({ role, categoryId }) => (role === 'member' ? categoryId : [])),
          runs: get(WorkoutRunRepository),
          guard: get(Guard),
        }),
    )
    services.add(
      WorkoutRunRepository,
      (get) =>
        new WorkoutRunRepositoryImpl({
          database: get(AppDatabase),
          remote: new WorkoutRunRemoteDataSource(get(AppHttpClient)),
          assignments: get(WorkoutAssignmentRemoteDataSource),
          answers: get(StoredAnswers),
          dashboards: get(DashboardStore),
          guard: get(Guard),
          now: deviceTime,
          countElapsed: () => get(MonotonicClock).elapsedMilliseconds,
          serviceClock: get(ServiceClock),
          onResultLeft: () => get(WorkoutSyncService).wake(),
        }),
    )
    services.add(
      WorkoutSyncService,
      (get) =>
        new WorkoutSyncService({
          accounts: get(AuthStateManager),
          network: get(NetworkAvailability),
          runs: get(WorkoutRunRepository),
          guard: get(Guard),
        }),
    )
    const dashboards = services.onFirstUse(() => import('./dashboard_pages'))
    const runs = workoutPages(services, () => import('./run_pages'))
    const records = workoutPages(services, () => import('./record_pages'))
    const orders = services.onFirstUse(
      () => import('./order_pages'),
      () => import('./workout_services'),
    )
    services.add(TrainingRouteBuilder, (get) => ({
      // Not loaded on first use, because nearly every start shows this page.
      buildHome: (of) => buildHome(get, of),
      ...dashboards.routes(get, 'buildDailySessions', 'buildActivity'),
      ...runs.routes(
        get,
        'buildAssignments',
        'buildAssignment',
        'buildAssignedSessions',
        'buildRun',
        'buildDemo',
      ),
      ...records.routes(get, 'buildStrength', 'buildMeasurements'),
      ...orders.routes(get, 'buildOrders', 'buildOrdersTab'),
    }))
  },

  start(get) {
    const routes = get(TrainingRouteBuilder)
    get(DrawerEntries).add(
      entryAs('member', (of) => routes.buildAssignments(of), {
        place: 'training',
        title: 'workout.member.assignments',
        icon: CalendarMonthOutlined,
      }),
      entryAs('member', (of) => routes.buildStrength(of), {
        place: 'training',
        title: 'workout.one_rep_max.title',
        icon: FitnessCenterRounded,
      }),
      entryAs('member', (of) => routes.buildMeasurements(of), {
        place: 'training',
        title: 'workout.measurements.title',
        icon: MonitorWeightOutlined,
      }),
    )
    const dashboards = get(DashboardStore)
    const guard = get(Guard)
    get(DomainEventStream)
      .on(RelationshipChangedEvent)
      .subscribe((change) => void dashboards.invalidate({ ...change, roles: ['member', 'mentor'] }))
    get(DomainEventStream)
      .on(PaymentPaidDomainEvent)
      .subscribe(({ accountId }) => {
        void dashboards.invalidate({ accountId, categoryId: null, roles: ['member'] })
        void guard.runBoundary(() => get(PaidAssignments).prepare(accountId), 'PaidAssignments.prepare')
      })
    // Others have changed something, for example answered a request or written a program.
    get(NotificationArrivals).heard$.subscribe(({ accountId, notification }) => {
      const { isWorkspaceBound, categoryId, workspaceRole } = notification
      const roles = workspaceRole ? [workspaceRole] : (['member', 'mentor'] as const)
      if (isWorkspaceBound) void dashboards.invalidate({ accountId, categoryId, roles })
    })
    // While this phone had no network, it may have missed such notifications.
    get(NetworkAvailability).onConnectivityChanged.subscribe((isOnline) => {
      const accountId = get(AuthStateManager).currentUserId
      if (!isOnline || accountId === null) return
      void dashboards.invalidate({ accountId, categoryId: null, roles: ['member', 'mentor'] })
    })
    get(AccountHooks).loggedOut.push((accountId) => void dashboards.forgetAccount(accountId))
    get(ReasonsToStay).all.push({
      holdsFor: (userId) => forAccount(userId, get(WorkoutRunRepository)).hasUnsentResults(),
      title: 'workout.sync.unsent_title',
      message: 'workout.sync.logout_warning',
    })
    get(StartupTasks).addCleanup('PaidAssignments.goOn', async () => {
      const accountId = get(AuthStateManager).currentUserId
      if (accountId !== null) await get(PaidAssignments).goOn(accountId)
    })
    get(StartupTasks).addAfterFirstFrame('WorkoutDocumentDao.deleteSportsProfiles', () =>
      get(WorkoutDocumentDao).deleteSportsProfiles(),
    )
    get(StartupTasks).addAfterFirstFrame('WorkoutSyncService.start', () => get(WorkoutSyncService).start())
    get(StartupTasks).addOnResume('WorkoutSyncService.wake', () => get(WorkoutSyncService).wake())
  },
}
