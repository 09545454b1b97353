const batchSize = 1024 * 1024
/** In milliseconds: a batch ends after this time even if it is small, so that a crash does not lose more. */
const longestWait = 150

export interface Batch {
  readonly pieces: Uint8Array[]
  readonly size: number
}

/** Collects chunks into batches, so that there are fewer writes. If `chunks` fails, first yields what has arrived. */
export async function* inBatches(chunks: AsyncIterable<Uint8Array>): AsyncGenerator<Batch> {
  let [pieces, size, since] = [[] as Uint8Array[], 0, performance.now()]
  try {
    for await (const chunk of chunks) {
      pieces.push(chunk)
      size += chunk.length
      if (size < batchSize && performance.now() - since < longestWait) continue
      yield { pieces, size }
      ;[pieces, size, since] = [[], 0, performance.now()]
    }
  } catch (error) {
    if (size > 0) yield { pieces, size }
    throw error
  }
  if (size > 0) yield { pieces, size }
}
