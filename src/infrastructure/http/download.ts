import { ValidationException } from '@/core/exceptions/server_exception'
import type { HttpEngineResponse } from '@/platform/http/http_message'

/**
 * Yields the body from byte `start` on. Throws if it has another length than announced, or is another part of the file.
 */
export async function* download(
  { status, headers, chunks }: HttpEngineResponse,
  start: number,
): AsyncGenerator<Uint8Array> {
  const range = /^bytes (\d+)-/.exec(headers.get('content-range') ?? '')
  if (status === 206 && range && Number(range[1]) !== start) throw failedDownload()
  // Skips the bytes before `start` if the server has ignored the range, and answers with the whole file.
  const first = status === 206 ? 0 : start
  const length = announcedLength(headers)
  let received = 0
  for await (const chunk of chunks ?? []) {
    const skipped = Math.max(0, first - received)
    received += chunk.length
    if (length !== null && received > length) throw failedDownload()
    if (skipped < chunk.length) yield chunk.subarray(skipped)
  }
  if (length !== null && received !== length) throw failedDownload()
}

/**
 * Returns null if the length is unknown. A compressed body arrives decompressed, so its announced length says nothing.
 */
function announcedLength(headers: HttpEngineResponse['headers']): number | null {
  const encoding = headers.get('content-encoding') ?? 'identity'
  const length = headers.get('content-length') ?? ''
  return encoding.toLowerCase() === 'identity' && /^\d+$/.test(length) ? Number(length) : null
}

function failedDownload(): ValidationException {
  return new ValidationException('errors.download_failed')
}
