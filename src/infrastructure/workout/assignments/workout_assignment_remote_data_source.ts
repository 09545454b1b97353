import { localDay } from '@/core/json/calendar_day'
import { anyText, enveloped, type JsonRecord, objectInEitherCase, record } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type {
  AssignmentSchedule,
  NewAssignment,
  WorkoutPricing,
} from '@/domain/workout/assignments/new_assignment'
import type {
  WorkoutAssignmentProgress,
  WorkoutAssignmentStatus,
} from '@/domain/workout/assignments/workout_assignment'
import type { AssignmentFilter } from '@/domain/workout/assignments/workout_assignment_repository'
import { findOnPages, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import {
  assignmentStatus,
  readAssignmentPage,
  readAssignmentProgress,
  readPricing,
  readSchedule,
} from './workout_assignment_dto'

const readId = objectInEitherCase((field) => field('id', anyText))
const readStatus = objectInEitherCase((field) => field('status', assignmentStatus))

/** What is stored on the device comes as the service sends it: `list` and `get`. */
export class WorkoutAssignmentRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  async list(filter: AssignmentFilter, cursor: string | null): Promise<JsonRecord> {
    const response = await this.http.get(fitnessService`Workouts/assignments`, {
      query: {
        athleteId: filter.athleteId,
        categoryId: filter.categoryId,
        // Flags that are not set are not sent.
        includeArchived: filter.includeArchived || null,
        includeHistory: filter.includeHistory || null,
        excludeSelfAssigned: filter.excludeSelfAssigned || null,
        status: filter.status,
        page: 1,
        pageSize: 20,
        cursor,
      },
    })
    return response.read(enveloped(record, 'data'))
  }

  async get(assignmentId: string): Promise<JsonRecord> {
    const response = await this.http.get(fitnessService`Workouts/assignments/${assignmentId}`)
    return response.read(enveloped(record, 'data'))
  }

  async getProgress(assignmentId: string): Promise<WorkoutAssignmentProgress> {
    const response = await this.http.get(fitnessService`Workouts/assignments/${assignmentId}/progress`)
    return response.read(enveloped(readAssignmentProgress, 'data'))
  }

  async cancel(assignmentId: string, reason: string): Promise<WorkoutAssignmentStatus> {
    return this.changes.settle({
      name: `assignment/${assignmentId}/cancel`,
      wanted: {},
      send: async () => {
        const response = await this.http.post(fitnessService`Workouts/assignments/${assignmentId}/cancel`, {
          ifUnanswered: 'leaveOpen',
          query: { reason: reason.trim() || null },
        })
        return response.read(enveloped(readStatus, 'data'))
      },
      find: async () => {
        const status = readStatus(await this.get(assignmentId), 'Assignment')
        return status === 'cancelled' ? { answer: status } : null
      },
    })
  }

  async setArchived(assignmentId: string, isArchived: boolean): Promise<void> {
    await this.http.post(
      fitnessService`Workouts/assignments/${assignmentId}/${isArchived ? 'archive' : 'restore'}`,
      { ifUnanswered: 'sendAgain' },
    )
  }

  /** Answers the assignment's id. */
  async create({ startDate, endDate, ...assignment }: NewAssignment): Promise<string> {
    const { programId, athleteId, categoryId, amount } = assignment
    const body = {
      ...assignment,
      startDate: localDay(startDate),
      endDate: endDate ? localDay(endDate) : undefined,
      priceConfirmed: true,
      freeConfirmed: amount === 0,
    }
    const given = { categoryId, athleteId, status: null, excludeSelfAssigned: false }
    return this.changes.settle({
      name: `assignment/${programId}/${athleteId}`,
      wanted: body,
      send: async (idempotencyKey) => {
        const response = await this.http.post(fitnessService`Workouts/assignments`, {
          ifUnanswered: 'sendAgain',
          body: { ...body, idempotencyKey },
        })
        return response.read(enveloped(readId, 'data'))
      },
      find: async ({ name, startDate }) => {
        const found = await findOnPages(
          null,
          async (cursor: string | null) =>
            readAssignmentPage(
              await this.list({ ...given, includeArchived: false, includeHistory: false }, cursor),
            ),
          (one) => one.name === name && one.startDate !== null && localDay(one.startDate) === startDate,
        )
        return found && { answer: found.answer.id }
      },
      // A second one may cost the athlete twice.
      refusal: 'errors.assigned_before',
    })
  }

  async getSchedule(programId: string, startDate: Date): Promise<AssignmentSchedule> {
    const response = await this.http.get(fitnessService`Workouts/programs/${programId}/assignment-schedule`, {
      query: { startDate: localDay(startDate) },
    })
    return response.read(enveloped(readSchedule, 'data'))
  }

  async getPricing(): Promise<WorkoutPricing> {
    const response = await this.http.get(fitnessService`Workouts/pricing`)
    return response.read(enveloped(readPricing, 'data'))
  }
}
