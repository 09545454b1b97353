import { FormatException } from '@/core/exceptions/format_exception'
import { localDay } from '@/core/json/calendar_day'
import {
  anyNumber,
  anyText,
  enveloped,
  type JsonRecord,
  objectInEitherCase,
  record,
} from '@/core/json/json_reader'
import { page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type {
  AssignmentSchedule,
  NewAssignment,
  WorkoutPricing,
} from '@/domain/workout/assignments/new_assignment'
import {
  isPast,
  type WorkoutAssignmentProgress,
  type WorkoutAssignmentStatus,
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

const readCreated = objectInEitherCase((field) => ({
  id: field('id', anyText),
  status: field('status', assignmentStatus, 'unknown'),
}))
const readStatus = objectInEitherCase((field) => field('status', assignmentStatus))
const readAmount = objectInEitherCase((field) => field('amount', anyNumber))

const creations = 'assignment/'

/** `list` and `get` return the service's JSON as received, because it is stored on the device. */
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
        // Parameters that are null are left out of the request.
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
    return this.changes.makeOnce({
      name: `assignment/${assignmentId}/cancel`,
      wanted: {},
      isPersonal: false,
      send: async () => {
        const response = await this.http.post(fitnessService`Workouts/assignments/${assignmentId}/cancel`, {
          ifUnanswered: 'leaveOpen',
          query: { reason: reason.trim() || null },
        })
        const status = response.read(enveloped(readStatus, 'data'))
        // An unknown status does not prove the cancellation. The page reads the assignment again.
        if (status === 'unknown') throw new FormatException('The status is none that is known')
        return status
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

  /** Returns the assignment's id. */
  async create(assignment: NewAssignment): Promise<string> {
    const { startDate, endDate, ...others } = assignment
    const { athleteId, categoryId, amount } = others
    const body = {
      ...others,
      startDate: localDay(startDate),
      endDate: endDate ? localDay(endDate) : undefined,
      priceConfirmed: true,
      freeConfirmed: amount === 0,
    }
    const { id } = await this.changes.makeOnce({
      name: `${creations}${assignment.programId}/${athleteId}`,
      wanted: body,
      isPersonal: false,
      key: crypto.randomUUID(),
      send: async (idempotencyKey) => {
        const response = await this.http.post(fitnessService`Workouts/assignments`, {
          ifUnanswered: 'sendAgain',
          body: { ...body, idempotencyKey },
        })
        return response.read(enveloped(readCreated, 'data'))
      },
      staysOpen: ({ id }) => id,
      isOver: ({ status }) => isPast(status) && status !== 'completed',
      wasDone: (wanted) => this.isGiven({ categoryId, athleteId }, wanted),
      // Shown if an earlier, different attempt was carried out: the athlete might pay for both.
      refusal: 'errors.assigned_before',
    })
    return id
  }

  /** Called whenever an assignment is opened. After that, the same request of its coach creates another one. */
  closeCreation(assignmentId: string): Promise<void> {
    return this.changes.closeMaker(creations, assignmentId)
  }

  private async isGiven(
    to: Pick<NewAssignment, 'categoryId' | 'athleteId'>,
    { name, startDate, endDate, amount }: JsonRecord,
  ): Promise<boolean> {
    const all = {
      ...to,
      status: null,
      excludeSelfAssigned: false,
      includeArchived: false,
      includeHistory: false,
    }
    const isOn = (date: Date | null, day: unknown) => date !== null && localDay(date) === day
    const given = await findOnPages(
      null,
      async (cursor: string | null) => readAssignmentPage(await this.list(all, cursor)),
      async (one) => {
        const isSame =
          one.name === name &&
          isOn(one.startDate, startDate) &&
          (endDate === undefined || isOn(one.endDate, endDate)) &&
          (await this.getPrice(one.id)) === amount
        return isSame ? one.id : null
      },
    )
    return given !== null
  }

  /** Reads the price from the assignment's order. Without an order, the assignment is free. */
  private async getPrice(assignmentId: string): Promise<number> {
    const response = await this.http.get(fitnessService`Workouts/orders/page`, {
      query: { scope: 'mentor', pageSize: 20, assignmentId },
    })
    return response.read(enveloped(page(readAmount), 'data')).items[0] ?? 0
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
