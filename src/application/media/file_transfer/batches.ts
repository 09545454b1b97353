const batchSize = 1024 * 1024
/** On a slow connection no more than this long's work is lost when the application is killed. */
const longestWait = 150

export interface Batch {
  readonly pieces: Uint8Array[]
  readonly size: number
}

/** Gathers what trickles in, so that each write is worth its while. An error comes behind all that has arrived. */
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
