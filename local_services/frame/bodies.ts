import { setTimeout as wait } from 'node:timers/promises'

type Bytes = Uint8Array<ArrayBuffer>

/** How a body travels when a test has ordered a bad line. */
export interface Line {
  bytesPerSecond?: number
  /** Only its first half arrives. */
  isCut: boolean
}

/** Passes a body of this length on, as fast and as far as the line lets it. */
async function* travel(body: ReadableStream<Bytes>, length: number, { bytesPerSecond, isCut }: Line) {
  let left = isCut ? Math.floor(length / 2) : Number.POSITIVE_INFINITY
  for await (const chunk of body) {
    const part = chunk.subarray(0, left)
    if (bytesPerSecond) await wait((part.length / bytesPerSecond) * 1000)
    yield part
    left -= part.length
    if (left === 0) return
  }
}

/** The bytes that a client sends; undefined when the line was cut. */
export async function receiveBytes(request: Request, line: Line): Promise<Bytes | undefined> {
  const bytes = new Uint8Array(Number(request.headers.get('content-length') ?? 0))
  let received = 0
  if (request.body) {
    for await (const part of travel(request.body, bytes.length, line)) {
      bytes.set(part, received)
      received += part.length
    }
  }
  return line.isCut ? undefined : bytes
}

/** The answer as the client gets it. One that is cut announces its whole length, and then `hangUp` ends it. */
export function sendOver(line: Line, response: Response, hangUp: () => void): Response {
  const { body, status, headers } = response
  if (!body || (!line.isCut && !line.bytesPerSecond)) return response
  const parts = travel(body, Number(headers.get('content-length') ?? 0), line)
  const stream = new ReadableStream<Bytes>({
    async pull(controller) {
      const { done, value } = await parts.next()
      if (!done) return controller.enqueue(value)
      if (line.isCut) {
        // What the client has not read by the time the line breaks is lost, and the first half is meant to arrive.
        await wait(50)
        hangUp()
      }
      controller.close()
    },
  })
  return new Response(stream, { status, headers })
}
