import { UnknownServerException } from '@/core/exceptions/server_exception'

/** Null in place of the refusal that says that there is no such thing. */
export async function nullWhenMissing<T>(request: Promise<T>): Promise<T | null> {
  try {
    return await request
  } catch (error) {
    if (error instanceof UnknownServerException && error.statusCode === 404) return null
    throw error
  }
}
