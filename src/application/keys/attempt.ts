import { ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'

/** A failure in place of what cryptography throws, for instance when the device has not got the memory. */
export async function attempt<T>(purpose: string, action: () => Promise<T>): Promise<Result<T>> {
  try {
    return success(await action())
  } catch (error) {
    return failed(new ServerFailure('errors.unknown_error', `${purpose}: ${error}`))
  }
}
