import { setTimeout as wait } from 'node:timers/promises'

type Bytes = Uint8Array<ArrayBuffer>

/** A simulated network connection: tests can make it slow, or let it break. */
export interface Line {
  bytesPerSecond?: number
  /** Whether only the first half of a body arrives. */
  isCut: boolean
}

/** Yields a body at the speed of the line, or its first half if the line is cut. `length` is that of the whole body. */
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

/** Returns the body that a client sends; undefined if the line was cut. */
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

/** Returns the response as the line passes it on. A cut line ends with `hangUp`, after half of the announced length. */
export function sendOver(line: Line, response: Response, hangUp: () => void): Response {
  const { body, status, headers } = response
  if (!body || (!line.isCut && !line.bytesPerSecond)) return response
  const parts = travel(body, Number(headers.get('content-length') ?? 0), line)
  const stream = new ReadableStream<Bytes>({
    async pull(controller) {
      const { done, value } = await parts.next()
      if (!done) return controller.enqueue(value)
      if (line.isCut) {
        // The client loses what it has not read when the connection breaks, so it gets time to read the first half.
        await wait(50)
        hangUp()
      }
      controller.close()
    },
  })
  return new Response(stream, { status, headers })
}
