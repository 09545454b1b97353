import { concatBytes } from '@noble/curves/utils.js'

const pieceSize = 1024 * 1024
/** On a slow connection no more than this long's work is lost when the application is killed. */
const longestWait = 150

/** Gathers what trickles in, so that each write is worth its while. An error comes behind all that has arrived. */
export async function* inPieces(chunks: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
  let waiting: Uint8Array[] = []
  let size = 0
  let since = performance.now()
  try {
    for await (const chunk of chunks) {
      waiting.push(chunk)
      size += chunk.length
      if (size < pieceSize && performance.now() - since < longestWait) continue
      const piece = concatBytes(...waiting)
      waiting = []
      size = 0
      yield piece
      since = performance.now()
    }
  } catch (error) {
    if (size > 0) yield concatBytes(...waiting)
    throw error
  }
  if (size > 0) yield concatBytes(...waiting)
}
