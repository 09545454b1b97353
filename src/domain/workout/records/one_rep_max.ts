import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { MovementCategory } from '../movements/workout_movement'
import type { RecordScope } from './body_measurement_repository'

/** A movement with somebody's one-repetition maximum: the most that they can lift once. */
export interface MovementStrength {
  readonly movementId: string
  readonly name: string
  /** Null when nothing was recorded. */
  readonly latestValueKg: number | null
  readonly latestMeasuredAtUtc: Date | null
}

export interface OneRepMax {
  readonly id: string
  readonly valueKg: number
  readonly measuredAtUtc: Date
  readonly isCoachReported: boolean
}

/** A page of the movements in one category, and all categories to choose from. */
export interface MovementStrengthList extends Page<MovementStrength, number> {
  /** Null on pages with which the service does not repeat the categories. */
  readonly categories: readonly Omit<MovementCategory, 'orderId'>[] | null
  /** The category of the movements on this page. */
  readonly movementCategoryId: string | null
}

export interface NewOneRepMax {
  readonly movementId: string
  readonly valueKg: number
  readonly measuredAtUtc: Date
  readonly isCoachReported: boolean
}

export abstract class OneRepMaxRepository {
  /** Pages are numbered from 1. Without a movement category, the service chooses one. */
  abstract listMovements(
    scope: RecordScope,
    movementCategoryId: string | null,
    page: number,
  ): Promise<Result<MovementStrengthList>>
  abstract listHistory(
    scope: RecordScope,
    movementId: string,
    cursor: string | null,
  ): Promise<Result<Page<OneRepMax>>>
  /** Returns the id of the new record. */
  abstract create(scope: RecordScope, record: NewOneRepMax): Promise<Result<string>>
}

export const isPossibleOneRepMax = (valueKg: number): boolean => valueKg > 0 && valueKg <= 1000
