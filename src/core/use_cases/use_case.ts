import type { Result } from '@/core/errors/result'

/** One operation of the application. Its parameters are a single record, or `void`. */
export abstract class UseCase<T, P = void> {
  abstract call(params: P): Promise<Result<T>>
}
