import { anyInteger, enveloped, envelopedList, looseList, objectInEitherCase } from '@/core/json/json_reader'
import { numberedPage, type Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { HttpResponse } from '@/core/network/http_response'
import type {
  MovementCategory,
  NewMovementAttachment,
  WorkoutMovement,
} from '@/domain/workout/movements/workout_movement'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { findOnPages, found, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import type { WorkoutLibraryScope } from '../programs/workout_library_scope'
import { attachmentToJson, readMediaToken, readMovement, readMovementCategory } from './workout_movement_dto'

const readReferences = objectInEitherCase((field) => field('totalReferences', anyInteger, 0))

export class WorkoutMovementRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly library: WorkoutLibraryScope,
    private readonly changes: OpenChanges,
  ) {}

  async listCategories(categoryId: string): Promise<MovementCategory[]> {
    const response = await this.http.get(fitnessService`Workouts/movement-categories`, {
      query: this.in(categoryId),
    })
    return response.read(envelopedList(looseList(readMovementCategory()), 'data'))
  }

  async createCategory(categoryId: string, name: string): Promise<MovementCategory> {
    const body = { ...this.in(categoryId), name: name.trim() }
    return this.changes.makeOnce({
      name: `movement-category/${categoryId}`,
      wanted: body,
      isPersonal: false,
      send: async () => {
        const response = await this.http.post(fitnessService`Workouts/movement-categories`, {
          ifUnanswered: 'leaveOpen',
          body,
        })
        return response.read(enveloped(readMovementCategory(), 'data'))
      },
      find: async (wanted) =>
        found((await this.listCategories(categoryId)).find(({ name }) => name === wanted.name)),
    })
  }

  async renameCategory(categoryId: string, id: string, name: string): Promise<MovementCategory> {
    const response = await this.http.put(fitnessService`Workouts/movement-categories/${id}`, {
      ifUnanswered: 'sendAgain',
      body: { ...this.in(categoryId), name: name.trim() },
    })
    return response.read(enveloped(readMovementCategory({ id, name }), 'data'))
  }

  /** Also succeeds if the category is gone already, for example because an earlier answer was lost. */
  async deleteCategory(categoryId: string, id: string): Promise<void> {
    await nullWhenMissing(
      this.http.delete(fitnessService`Workouts/movement-categories/${id}`, {
        ifUnanswered: 'sendAgain',
        query: this.in(categoryId),
      }),
    )
  }

  async list(
    categoryId: string,
    movementCategoryId: string,
    page: number,
  ): Promise<Page<WorkoutMovement, number>> {
    const response = await this.http.get(fitnessService`Workouts/movements`, {
      query: { ...this.in(categoryId), movementCategoryId, page, pageSize: 100 },
    })
    return response.read(enveloped(numberedPage(readMovement, page), 'data'))
  }

  async create(
    categoryId: string,
    { name, movementCategoryId }: { name: string; movementCategoryId: string | null },
  ): Promise<WorkoutMovement> {
    const target = movementCategoryId || (await this.listCategories(categoryId))[0]?.id
    if (!target) throw new Error('A movement category is required.')
    const body = { ...this.in(categoryId), movementCategoryId: target, name: name.trim() }
    return this.changes.makeOnce({
      name: `movement/${target}`,
      wanted: body,
      isPersonal: false,
      send: async () =>
        readOne(
          await this.http.post(fitnessService`Workouts/movements`, { ifUnanswered: 'leaveOpen', body }),
        ),
      find: ({ name }) =>
        findOnPages(
          1,
          (page) => this.list(categoryId, target, page),
          (one) => (one.name === name ? one : null),
        ),
    })
  }

  async rename(categoryId: string, movementId: string, name: string): Promise<WorkoutMovement> {
    const body = { ...this.in(categoryId), name }
    return readOne(
      await this.http.put(fitnessService`Workouts/movements/${movementId}`, {
        ifUnanswered: 'sendAgain',
        body,
      }),
    )
  }

  /** Also succeeds if the movement is gone already. */
  async delete(categoryId: string, movementId: string): Promise<void> {
    await nullWhenMissing(
      this.http.delete(fitnessService`Workouts/movements/${movementId}`, {
        ifUnanswered: 'sendAgain',
        query: this.in(categoryId),
      }),
    )
  }

  /** Returns 0 for a movement that is gone already, so that it can be deleted here, too. */
  async countReferences(categoryId: string, movementId: string): Promise<number> {
    return (await this.findReferences(categoryId, movementId)) ?? 0
  }

  async addAttachment(
    categoryId: string,
    movementId: string,
    attachment: NewMovementAttachment,
  ): Promise<WorkoutMovement> {
    const body = { ...attachmentToJson(attachment), ...this.in(categoryId) }
    return readOne(
      await this.http.post(fitnessService`Workouts/movements/${movementId}/attachments`, {
        ifUnanswered: 'leaveOpen',
        body,
      }),
    )
  }

  async setPrimaryAttachment(
    categoryId: string,
    movementId: string,
    attachmentId: string,
  ): Promise<WorkoutMovement> {
    const url = fitnessService`Workouts/movements/${movementId}/attachments/${attachmentId}/primary`
    return readOne(await this.http.put(url, { ifUnanswered: 'sendAgain', query: this.in(categoryId) }))
  }

  async deleteAttachment(
    categoryId: string,
    movementId: string,
    attachmentId: string,
  ): Promise<WorkoutMovement | null> {
    const url = fitnessService`Workouts/movements/${movementId}/attachments/${attachmentId}`
    const response = await nullWhenMissing(
      this.http.delete(url, { ifUnanswered: 'sendAgain', query: this.in(categoryId) }),
    )
    return response && readOne(response)
  }

  async exists(categoryId: string, movementId: string): Promise<boolean> {
    return (await this.findReferences(categoryId, movementId)) !== null
  }

  async discardUpload(movementId: string, fileId: string): Promise<void> {
    await nullWhenMissing(
      this.http.post(fitnessService`Workouts/movements/${movementId}/uploads/${fileId}/discard`, {
        ifUnanswered: 'sendAgain',
      }),
    )
  }

  async getAccessToken(attachmentId: string): Promise<string> {
    const response = await this.http.get(
      fitnessService`Workouts/movement-attachments/${attachmentId}/access-token`,
    )
    return response.read(enveloped(readMediaToken, 'data'))
  }

  private async findReferences(categoryId: string, movementId: string): Promise<number | null> {
    const response = await nullWhenMissing(
      this.http.get(fitnessService`Workouts/movements/${movementId}/usage`, { query: this.in(categoryId) }),
    )
    return response?.read(enveloped(readReferences, 'data')) ?? null
  }

  private in(categoryId: string) {
    return { groupId: this.library.resolve(categoryId) }
  }
}

function readOne(response: HttpResponse): WorkoutMovement {
  return response.read(enveloped(readMovement, 'data'))
}
