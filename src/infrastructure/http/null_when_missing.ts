import { UnknownServerException } from '@/core/exceptions/server_exception'

/** Returns null instead of throwing if the service answers with status 404. */
export async function nullWhenMissing<T>(request: Promise<T>): Promise<T | null> {
  try {
    return await request
  } catch (error) {
    if (error instanceof UnknownServerException && error.statusCode === 404) return null
    throw error
  }
}
