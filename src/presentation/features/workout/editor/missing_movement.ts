import { valueOr } from '@/core/errors/result'
import type { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'

/** A row whose movement was deleted. */
export interface MissingMovement {
  readonly name: string
  /** The number of the set in its block, counted from 1. */
  readonly set: number
  /** The ids of its session, section and block. */
  readonly place: readonly string[]
}

type Library = Pick<WorkoutMovementRepository, 'listCategories' | 'list'>

/**
 * Returns the first row whose movement is not in the library; null if there is none, or if the library has no
 * categories or cannot be loaded.
 */
export async function findMissingMovement(
  movements: Library,
  categoryId: string,
  sessions: readonly WorkoutProgramSession[],
): Promise<MissingMovement | null> {
  const categories = valueOr(await movements.listCategories(categoryId), [])
  const lists = await Promise.all(categories.map(({ id }) => listIds(movements, categoryId, id)))
  if (categories.length === 0 || lists.includes(null)) return null
  const known = new Set(lists.flat())
  for (const session of sessions) {
    for (const section of session.sections) {
      for (const block of section.blocks) {
        for (const { orderIndex, rows } of block.sets) {
          const missing = rows.find(({ movementId }) => !known.has(movementId))
          const place = [session.id, section.id, block.id]
          if (missing) return { name: missing.movementName, set: orderIndex + 1, place }
        }
      }
    }
  }
  return null
}

async function listIds(movements: Library, categoryId: string, id: string): Promise<string[] | null> {
  const ids: string[] = []
  for (let page: number | null = 1; page !== null; ) {
    const found = await movements.list(categoryId, id, page)
    if (!found.ok) return null
    ids.push(...found.value.items.map(({ movementId }) => movementId))
    page = found.value.next
  }
  return ids
}
