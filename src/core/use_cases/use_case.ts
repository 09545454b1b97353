import type { Result } from '@/core/errors/result'

/** One operation of the application, with one parameter record (`void` when it needs none). */
export abstract class UseCase<T, P = void> {
  abstract call(params: P): Promise<Result<T>>
}
