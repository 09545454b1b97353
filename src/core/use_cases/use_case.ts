import type { Result } from '@/core/errors/result'

/**
 * One operation of the application. It takes one value, which is a record if there are several parameters, or `void`.
 */
export abstract class UseCase<T, P = void> {
  abstract call(params: P): Promise<Result<T>>
}
