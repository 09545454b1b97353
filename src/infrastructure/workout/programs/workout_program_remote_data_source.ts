import { ValidationException } from '@/core/exceptions/server_exception'
import { enveloped, envelopedList, looseList } from '@/core/json/json_reader'
import { type Page, page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { HttpResponse } from '@/core/network/http_response'
import type { ProgramRecipient } from '@/domain/workout/programs/program_recipient'
import type { ProgramContent, WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { ProgramFilter, ReadProgram } from '@/domain/workout/programs/workout_program_repository'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import type { WorkoutLibraryScope } from './workout_library_scope'
import { programToJson, readProgramRecipient, readWorkoutProgram } from './workout_program_dto'

const recipientsPerPage = 50

export class WorkoutProgramRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly library: WorkoutLibraryScope,
  ) {}

  async list(
    { categoryId, query, isArchived, isAssignable }: ProgramFilter,
    cursor: string | null,
  ): Promise<Page<WorkoutProgram>> {
    const response = await this.http.get(fitnessService`Workouts/programs/assignable`, {
      query: {
        groupId: this.library.resolve(categoryId),
        pageSize: 20,
        allPrograms: !isAssignable,
        archived: isArchived,
        query,
        cursor,
      },
    })
    return response.read(enveloped(page(readWorkoutProgram(categoryId)), 'data'))
  }

  async get(programId: string): Promise<WorkoutProgram> {
    return readProgram(await existing(this.http.get(fitnessService`Workouts/programs/${programId}`)))
  }

  async create(categoryId: string, content: ProgramContent): Promise<WorkoutProgram> {
    const body = { ...programToJson(content), groupId: this.library.resolve(categoryId) }
    return readProgram(await this.http.post(fitnessService`Workouts/programs`, { body }), categoryId)
  }

  async update({ id, version }: ReadProgram, content: ProgramContent): Promise<WorkoutProgram> {
    const body = { ...programToJson(content), version: version ?? undefined }
    return change(this.http.put(fitnessService`Workouts/programs/${id}`, { body }))
  }

  async rename({ id, version }: ReadProgram, name: string): Promise<WorkoutProgram> {
    const body = { name, version: known(version) }
    return change(this.http.patch(fitnessService`Workouts/programs/${id}/name`, { body }))
  }

  async setArchived({ id, version }: ReadProgram, isArchived: boolean): Promise<WorkoutProgram> {
    const body = { isArchived, version: known(version) }
    return change(this.http.patch(fitnessService`Workouts/programs/${id}/archive`, { body }))
  }

  async activate(programId: string): Promise<WorkoutProgram> {
    return readProgram(
      await existing(this.http.post(fitnessService`Workouts/programs/${programId}/activate`)),
    )
  }

  async clone(programId: string): Promise<WorkoutProgram> {
    return readProgram(await existing(this.http.post(fitnessService`Workouts/programs/${programId}/clone`)))
  }

  /** Also one that is gone already: the answer to an earlier attempt was lost, or another device was faster. */
  async delete(programId: string): Promise<void> {
    await nullWhenMissing(this.http.delete(fitnessService`Workouts/programs/${programId}`))
  }

  async listRecipients(
    { id, categoryId }: Pick<WorkoutProgram, 'id' | 'categoryId'>,
    number: number,
  ): Promise<Page<ProgramRecipient, number>> {
    const response = await this.http.get(fitnessService`Workouts/programs/${id}/recipients`, {
      query: { page: number, categoryId },
    })
    const items = response.read(envelopedList(looseList(readProgramRecipient), 'data'))
    return { items, next: items.length === recipientsPerPage ? number + 1 : null }
  }
}

/** Nobody knows what a change would overwrite without it. */
function known(version: string | null): string {
  if (version === null) throw new ValidationException('workout.program.stale_version')
  return version
}

function readProgram(response: HttpResponse, categoryId?: string): WorkoutProgram {
  return response.read(enveloped(readWorkoutProgram(categoryId), 'data'))
}

async function existing(request: Promise<HttpResponse>): Promise<HttpResponse> {
  const response = await nullWhenMissing(request)
  if (!response) throw new ValidationException('workout.program.deleted')
  return response
}

async function change(request: Promise<HttpResponse>): Promise<WorkoutProgram> {
  try {
    return readProgram(await existing(request))
  } catch (error) {
    const isStale = error instanceof ValidationException && error.code === 'CONCURRENT_UPDATE'
    throw isStale ? new ValidationException('workout.program.stale_version') : error
  }
}
