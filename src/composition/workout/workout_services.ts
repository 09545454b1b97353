import { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Subsystems } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { WorkoutAthleteRepository } from '@/domain/workout/athletes/workout_athlete'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import { ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import {
  BodyMeasurementRepository,
  MeasurementMediaRepository,
} from '@/domain/workout/records/body_measurement_repository'
import { OneRepMaxRepository } from '@/domain/workout/records/one_rep_max'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { ServiceClock } from '@/infrastructure/device/service_clock'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { PreparedAssignments } from '@/infrastructure/workout/assignments/prepared_assignments'
import { WorkoutAssignmentRemoteDataSource } from '@/infrastructure/workout/assignments/workout_assignment_remote_data_source'
import { createWorkoutAssignmentRepository } from '@/infrastructure/workout/assignments/workout_assignment_repository'
import { WorkoutAthleteRemoteDataSource } from '@/infrastructure/workout/athletes/workout_athlete_remote_data_source'
import {
  countedAssignments,
  countedOrders,
  countedPrograms,
} from '@/infrastructure/workout/dashboards/counted_repositories'
import { DashboardEntitiesDao } from '@/infrastructure/workout/dashboards/dashboard_entities_dao'
import { DashboardInvalidator } from '@/infrastructure/workout/dashboards/dashboard_invalidator'
import { DashboardStore } from '@/infrastructure/workout/dashboards/dashboard_store'
import { WorkoutMediaDao } from '@/infrastructure/workout/media/workout_media_dao'
import { WorkoutMovementRemoteDataSource } from '@/infrastructure/workout/movements/workout_movement_remote_data_source'
import { StoredAnswers } from '@/infrastructure/workout/offline/stored_answers'
import { StoredMeasurementsDao } from '@/infrastructure/workout/offline/stored_measurements_dao'
import { WorkoutDocumentDao } from '@/infrastructure/workout/offline/workout_document_dao'
import { WorkoutOrderRemoteDataSource } from '@/infrastructure/workout/orders/workout_order_remote_data_source'
import { ProgramDraftLocalDataSource } from '@/infrastructure/workout/programs/program_draft_local_data_source'
import { WorkoutLibraryScope } from '@/infrastructure/workout/programs/workout_library_scope'
import { WorkoutProgramRemoteDataSource } from '@/infrastructure/workout/programs/workout_program_remote_data_source'
import { BodyMeasurementRemoteDataSource } from '@/infrastructure/workout/records/body_measurement_remote_data_source'
import { MeasurementMediaRemoteDataSource } from '@/infrastructure/workout/records/measurement_media_remote_data_source'
import { OneRepMaxRemoteDataSource } from '@/infrastructure/workout/records/one_rep_max_remote_data_source'
import {
  createBodyMeasurementRepository,
  createOneRepMaxRepository,
} from '@/infrastructure/workout/records/record_repositories'

/** Services that most pages about training need. */
export function register(services: Subsystems): void {
  services.addClass(StoredMeasurementsDao, AppDatabase)
  services.addClass(WorkoutMediaDao, AppDatabase)
  services.add(WorkoutLibraryScope, (get) => new WorkoutLibraryScope(get(WorkspaceSelectionRepository)))

  services.addClass(DashboardEntitiesDao, AppDatabase)
  services.add(
    DashboardInvalidator,
    (get) =>
      new DashboardInvalidator({
        store: get(DashboardStore),
        entities: get(DashboardEntitiesDao),
        accounts: get(AuthStateManager),
        coachedIn: (accountId, groupId) =>
          get(WorkspaceSelectionRepository)
            .getCachedWorkspaces(accountId)
            .flatMap((workspace) =>
              workspace.groupId === groupId && workspace.role === 'mentor' ? workspace.categoryId : [],
            ),
        guard: get(Guard),
      }),
  )

  services.addClass(WorkoutProgramRemoteDataSource, AppHttpClient, WorkoutLibraryScope, OpenChanges)
  services.add(WorkoutProgramRepository, (get) =>
    countedPrograms(
      guarded('WorkoutProgramRepository', get(WorkoutProgramRemoteDataSource), get(Guard)),
      get(DashboardInvalidator),
    ),
  )
  services.add(ProgramDraftRepository, (get) => {
    const drafts = new ProgramDraftLocalDataSource(
      get(WorkoutDocumentDao),
      get(WorkoutLibraryScope),
      get(WorkoutProgramRemoteDataSource),
      get(OpenChanges),
    )
    return guarded('ProgramDraftRepository', drafts, get(Guard))
  })
  services.addClass(WorkoutMovementRemoteDataSource, AppHttpClient, WorkoutLibraryScope, OpenChanges)
  services.add(WorkoutMovementRepository, (get) =>
    guarded('WorkoutMovementRepository', get(WorkoutMovementRemoteDataSource), get(Guard)),
  )
  services.add(WorkoutAssignmentRepository, (get) =>
    countedAssignments(
      createWorkoutAssignmentRepository(
        get(WorkoutAssignmentRemoteDataSource),
        get(StoredAnswers),
        get(PreparedAssignments),
        get(Guard),
      ),
      get(DashboardInvalidator),
    ),
  )
  services.addClass(WorkoutAthleteRemoteDataSource, AppHttpClient)
  services.add(WorkoutAthleteRepository, (get) =>
    guarded('WorkoutAthleteRepository', get(WorkoutAthleteRemoteDataSource), get(Guard)),
  )
  services.addClass(WorkoutOrderRemoteDataSource, AppHttpClient, OpenChanges)
  services.add(WorkoutOrderRepository, (get) =>
    countedOrders(
      guarded('WorkoutOrderRepository', get(WorkoutOrderRemoteDataSource), get(Guard)),
      get(DashboardInvalidator),
    ),
  )
  services.addClass(BodyMeasurementRemoteDataSource, AppHttpClient, OpenChanges)
  services.add(BodyMeasurementRepository, (get) =>
    createBodyMeasurementRepository(
      get(BodyMeasurementRemoteDataSource),
      get(StoredMeasurementsDao),
      get(Guard),
    ),
  )
  services.addClass(MeasurementMediaRemoteDataSource, AppHttpClient)
  services.add(MeasurementMediaRepository, (get) =>
    guarded('MeasurementMediaRepository', get(MeasurementMediaRemoteDataSource), get(Guard)),
  )
  services.addClass(OneRepMaxRemoteDataSource, AppHttpClient, OpenChanges, ServiceClock)
  services.add(OneRepMaxRepository, (get) =>
    createOneRepMaxRepository(get(OneRepMaxRemoteDataSource), get(StoredMeasurementsDao), get(Guard)),
  )
}
