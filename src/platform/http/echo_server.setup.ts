import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  export interface ProvidedContext {
    echoServer: string
  }
}

/** The wanted answer, as JSON in the query parameter `answer`. Without it, the server returns what it received. */
export interface EchoAnswer {
  status?: number
  headers?: Record<string, string>
  /** Parts of the body, each sent after a pause in milliseconds. With `hangs` the answer does not end after them. */
  parts?: readonly [pause: number, text: string][]
  hangs?: boolean
}

/** A server on another origin than the tests, for both Node and the browser. */
export default async function setup(project: TestProject): Promise<() => void> {
  const server = createServer(async (request, response) => {
    response.setHeader('access-control-allow-origin', '*')
    response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE')
    response.setHeader(
      'access-control-allow-headers',
      request.headers['access-control-request-headers'] ?? '',
    )
    if (request.method === 'OPTIONS') return response.end()

    const body: Buffer[] = []
    for await (const chunk of request) body.push(chunk)
    const { method, headers } = request
    const wanted = new URL(request.url ?? '/', 'http://server').searchParams.get('answer')
    const answer: EchoAnswer = wanted
      ? JSON.parse(wanted)
      : { parts: [[0, JSON.stringify({ method, headers, body: Buffer.concat(body).toString() })]] }
    response.writeHead(answer.status ?? 200, { 'content-type': 'application/json', ...answer.headers })
    response.flushHeaders()
    for (const [pause, text] of answer.parts ?? []) {
      await new Promise((resolve) => setTimeout(resolve, pause))
      response.write(text)
    }
    if (!answer.hangs) response.end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  project.provide('echoServer', `http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  return () => {
    server.closeAllConnections()
    server.close()
  }
}
