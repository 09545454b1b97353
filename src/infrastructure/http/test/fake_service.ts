import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { NEVER } from 'rxjs'
import { afterAll, beforeAll, expect, vi } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import type { AppHttpClient } from '@/core/network/app_http_client'
import { HttpEngine } from '@/platform/http/http_engine'
import { HttpClientImpl } from '../http_client_impl'
import { OpenChanges } from '../open_changes'

/** A test case: a call of a client, the request that it must send, and the result that it must return. */
export interface ClientCase {
  call: () => Promise<unknown>
  /** For example "GET /chat/api/blocks?cursor=c1". Missing if nothing may be sent. */
  request?: string
  /** Whether the request must be sent without the account's token. */
  anonymous?: boolean
  /** The JSON data that must be sent. */
  body?: unknown
  status?: number
  /** The body of the answer: a text is sent as it is, everything else as JSON. */
  answer?: unknown
  result?: unknown
  /** The message of the error that the call must throw. */
  error?: string
}

/** Stores nothing, so that test cases do not depend on each other. */
const forgetful = { get: async () => null, set: async () => {}, names: async () => [] }

/** A real server that stands for all back-end services, for tests of their clients in Node. */
export function fakeService(): {
  http: AppHttpClient
  changes: OpenChanges
  check: (expected: ClientCase) => Promise<void>
} {
  let reply: Pick<ClientCase, 'status' | 'answer'> = {}
  let received: unknown

  const server = createServer(async (request, response) => {
    let body = ''
    for await (const chunk of request) body += chunk
    received = {
      request: `${request.method} ${request.url}`,
      anonymous: request.headers.authorization === undefined,
      body: body ? JSON.parse(body) : undefined,
    }
    const isText = typeof reply.answer === 'string'
    response.writeHead(reply.status ?? 200, { 'content-type': isText ? 'text/plain' : 'application/json' })
    response.end(isText ? reply.answer : JSON.stringify(reply.answer))
  })
  beforeAll(async () => {
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
    // The services are configured as paths, which are resolved on the application's own origin.
    vi.stubGlobal('location', { origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}` })
  })
  afterAll(() => {
    vi.unstubAllGlobals()
    server.close()
  })

  const engine = new HttpEngine()
  engine.interceptors.push({
    onRequest: async (request) =>
      request.extra?.requiresAuth === false
        ? request
        : { ...request, headers: { ...request.headers, authorization: 'Bearer token' } },
  })
  return {
    http: new HttpClientImpl(
      engine,
      { isAvailable: true, onConnectivityChanged: NEVER },
      { languageCode: 'fa' },
      { hear: () => {} },
    ),
    changes: new OpenChanges(forgetful),
    async check({ call, request, anonymous = false, body, status, answer: given, result, error }) {
      reply = { status, answer: given }
      received = undefined
      const answer = anonymous ? call() : AccountContext.run('me', call)
      await (error ? expect(answer).rejects.toThrow(error) : expect(answer).resolves.toEqual(result))
      expect(received).toEqual(request && { request, anonymous, body })
    },
  }
}
