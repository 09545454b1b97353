import { ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'

/** Runs a cryptographic operation. Returns a failure if it throws, for example if the device has too little memory. */
export async function attempt<T>(purpose: string, action: () => Promise<T>): Promise<Result<T>> {
  try {
    return success(await action())
  } catch (error) {
    return failed(new ServerFailure('errors.unknown_error', `${purpose}: ${error}`))
  }
}
