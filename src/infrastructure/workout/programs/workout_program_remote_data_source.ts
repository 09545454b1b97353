import { UnansweredException, ValidationException } from '@/core/exceptions/server_exception'
import { localDay } from '@/core/json/calendar_day'
import { enveloped, envelopedList, type JsonRecord, list, looseList, text } from '@/core/json/json_reader'
import { type Page, page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { HttpResponse } from '@/core/network/http_response'
import { haveSameContent } from '@/domain/workout/programs/program_draft'
import type { ProgramRecipient } from '@/domain/workout/programs/program_recipient'
import type { ProgramContent, WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type {
  ProgramFilter,
  ReadProgram,
  SentDraft,
} from '@/domain/workout/programs/workout_program_repository'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { type Found, findOnPages, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { deviceTime } from '@/platform/calendar/device_time'
import { within } from '@/platform/promises/within'
import type { WorkoutLibraryScope } from './workout_library_scope'
import { programToJson, readProgramRecipient, readWorkoutProgram } from './workout_program_dto'

const recipientsPerPage = 50

/** In milliseconds: how long to wait for an answer that helps, but is not necessary. */
const patience = 1000

/**
 * The name under which `OpenChanges` stores the saving of a new draft. The change has to be closed when the draft is
 * deleted.
 */
export const changeOfDraft = (draftId: string) => `program/${draftId}`

export class WorkoutProgramRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly library: WorkoutLibraryScope,
    private readonly changes: OpenChanges,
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

  /** Creates only one program from a draft, even if the draft was changed after an attempt that was not answered. */
  async create(
    categoryId: string,
    content: ProgramContent,
    { id, isRestored, originalId }: SentDraft,
  ): Promise<WorkoutProgram> {
    const body = { ...programToJson(content), groupId: this.library.resolve(categoryId) }
    return this.changes.makeOnce({
      name: changeOfDraft(id),
      staysOpen: ({ id }) => id,
      wanted: { ...body, originalId },
      isPersonal: false,
      send: async () =>
        readProgram(
          await this.http.post(fitnessService`Workouts/programs`, { body, ifUnanswered: 'leaveOpen' }),
          categoryId,
        ),
      find: this.findSent(categoryId),
      ...(isRestored
        ? { refusal: 'errors.draft_saved_before' }
        : { correct: (program) => this.put(program, content) }),
    })
  }

  /** Returns the program that was already created from a draft, even if the answer was lost; null if there is none. */
  findCreated(categoryId: string, draftId: string): Promise<WorkoutProgram | null> {
    return this.changes.look(changeOfDraft(draftId), this.findSent(categoryId))
  }

  private findSent(categoryId: string) {
    return (wanted: JsonRecord) => {
      const sent = readWorkoutProgram(categoryId)(wanted)
      return this.findSame(sent, sent.name, ({ id, name }) => name === sent.name && id !== wanted.originalId)
    }
  }

  /** Returns the first of the candidates that has the same content, whatever its name. */
  private async findSame(
    wanted: WorkoutProgram,
    query: string,
    isCandidate: (program: WorkoutProgram) => boolean,
  ): Promise<Found<WorkoutProgram> | null> {
    return findOnPages(
      null,
      (cursor: string | null) => this.list(anyCalled(query, wanted.categoryId), cursor),
      async (one) => {
        if (!isCandidate(one)) return null
        const program = await this.get(one.id)
        return haveSameContent({ ...program, name: wanted.name }, wanted) ? program : null
      },
    )
  }

  async update(program: ReadProgram, content: ProgramContent): Promise<WorkoutProgram> {
    return this.changes.makeOnce({
      name: `program-content/${program.id}`,
      wanted: programToJson(content),
      isPersonal: false,
      send: () => this.put(program, content),
      find: async (wanted) => {
        const saved = await this.get(program.id)
        return haveSameContent(saved, readWorkoutProgram()(wanted)) ? { answer: saved } : null
      },
      correct: (saved) => this.put(saved, content),
    })
  }

  private put({ id, version }: ReadProgram, content: ProgramContent): Promise<WorkoutProgram> {
    const body = { ...programToJson(content), version: version ?? undefined }
    return change(this.http.put(fitnessService`Workouts/programs/${id}`, { body, ifUnanswered: 'leaveOpen' }))
  }

  async rename(program: ReadProgram, name: string): Promise<WorkoutProgram> {
    return this.patch(program, 'name', { name })
  }

  async setArchived(program: ReadProgram, isArchived: boolean): Promise<WorkoutProgram> {
    return this.patch(program, 'archive', { isArchived })
  }

  private async patch(
    { id, version }: ReadProgram,
    part: 'name' | 'archive',
    wanted: Partial<Pick<WorkoutProgram, 'name' | 'isArchived'>>,
  ): Promise<WorkoutProgram> {
    const send = (version: string | null) =>
      change(
        this.http.patch(fitnessService`Workouts/programs/${id}/${part}`, {
          body: { ...wanted, version: known(version) },
          ifUnanswered: 'leaveOpen',
        }),
      )
    return this.changes.makeOnce({
      name: `program-${part}/${id}`,
      wanted,
      isPersonal: false,
      send: () => send(version),
      find: async ({ name, isArchived }) => {
        const program = await this.get(id)
        return program.name === name || program.isArchived === isArchived ? { answer: program } : null
      },
      correct: (program) => send(program.version),
    })
  }

  async activate(programId: string): Promise<WorkoutProgram> {
    return readProgram(
      await existing(
        this.http.post(fitnessService`Workouts/programs/${programId}/activate`, {
          ifUnanswered: 'sendAgain',
        }),
      ),
    )
  }

  async clone({
    id: programId,
    name,
    categoryId,
  }: Pick<WorkoutProgram, 'id' | 'name' | 'categoryId'>): Promise<WorkoutProgram> {
    // If the answer is lost, the copy is recognised: it is inactive, has the same content, and a name with the same
    // beginning. Older programs may match as well, so they are listed before the copy is made.
    const beginning = name.slice(0, 40)
    const earlier = await within(patience, this.list(anyCalled(beginning, categoryId), null)).catch(
      () => null,
    )
    let isSent = false
    return this.changes.makeOnce({
      // The name contains the day: on another day, the user has seen the first copy, and wants another one.
      name: `program-copy/${programId}/${localDay(deviceTime())}`,
      wanted: { known: earlier?.next === null ? earlier.items.map(({ id }) => id) : null },
      isPersonal: false,
      send: async () => {
        isSent = true
        return readProgram(
          await existing(
            this.http.post(fitnessService`Workouts/programs/${programId}/clone`, {
              ifUnanswered: 'leaveOpen',
            }),
          ),
        )
      },
      find: async ({ known }) => {
        // Without the complete list, a match may be older than the copy. If this attempt has sent nothing yet, the
        // match is returned all the same, so that no second copy is made.
        if (known === null && isSent) throw new UnansweredException()
        const before = known === null ? [programId] : list(text)(known)
        return this.findSame(
          { ...(await this.get(programId)), categoryId },
          beginning,
          ({ id, status }) => status === 'inactive' && !before.includes(id),
        )
      },
      // The copy that an earlier attempt has made needs no changes.
      correct: async (copy) => copy,
    })
  }

  /** Also succeeds if the program is gone already, for example because an earlier answer was lost. */
  async delete(programId: string): Promise<void> {
    await nullWhenMissing(
      this.http.delete(fitnessService`Workouts/programs/${programId}`, { ifUnanswered: 'sendAgain' }),
    )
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

const anyCalled = (query: string, categoryId: string): ProgramFilter => ({
  categoryId,
  query,
  isArchived: false,
  isAssignable: false,
})

/** Throws if the version is unknown, because the change could then overwrite a newer one. */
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
