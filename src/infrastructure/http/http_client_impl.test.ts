import { NEVER } from 'rxjs'
import { describe, expect, inject, it, vi } from 'vitest'
import { CancellationToken } from '@/core/network/cancellation_token'
import type { EchoAnswer } from '@/platform/http/echo_server.setup'
import { HttpEngine } from '@/platform/http/http_engine'
import { HttpEngineError, type HttpEngineRequest, toResponse } from '@/platform/http/http_message'
import { HttpClientImpl } from './http_client_impl'

const server = inject('echoServer')
const url = (answer?: EchoAnswer) =>
  new URL(answer ? `${server}/file?answer=${encodeURIComponent(JSON.stringify(answer))}` : `${server}/chats`)

function setUp() {
  const engine = new HttpEngine()
  const sent: HttpEngineRequest[] = []
  engine.interceptors.push({
    async onRequest(request) {
      sent.push(request)
      return request
    },
  })
  const network = { isAvailable: true, onConnectivityChanged: NEVER }
  const client = new HttpClientImpl(engine, network, { languageCode: 'fa' }, { hear: () => {} })
  return { client, engine, network, sent }
}

describe('HttpClientImpl', () => {
  it('sends the language and the query without empty entries, and tells the interceptors whether a token is needed', async () => {
    const { client, sent } = setUp()
    const response = await client.post(url(), {
      query: { limit: 20, cursor: null, name: 'a&b' },
      headers: { 'X-Trace': '1' },
      body: [1],
      ifUnanswered: 'nothingChanged',
    })
    expect(response.data).toMatchObject({ method: 'POST', body: '[1]', headers: { 'accept-language': 'fa' } })
    await client.get(url(), { headers: { 'Accept-Language': 'en' }, requiresAuth: false })
    expect(sent).toMatchObject([
      {
        url: `${server}/chats?limit=20&name=a%26b`,
        headers: { 'x-trace': '1' },
        extra: { requiresAuth: true },
      },
      { headers: { 'accept-language': 'en' }, extra: { requiresAuth: false } },
    ])
  })

  it('sends nothing while offline, and reports no_internet if the connection was lost during a request', async () => {
    const { client, network, sent } = setUp()
    const refused = client.get(new URL('http://127.0.0.1:9/'))
    network.isAvailable = false
    await expect(refused).rejects.toMatchObject({ name: 'NetworkException', code: 'no_internet' })
    await expect(client.get(url())).rejects.toMatchObject({ code: 'no_internet' })
    await expect(client.getStream(url()).next()).rejects.toMatchObject({
      code: 'no_internet',
    })
    expect(sent).toHaveLength(1)
  })

  it.each<{ answers: (number | null)[]; told: string }>([
    { answers: [409], told: 'errors.validation' },
    { answers: [null, 204], told: 'done' },
    { answers: [503, 422], told: 'errors.validation' },
    { answers: [null, 404], told: 'unknown_error' },
    { answers: [null, null], told: 'unanswered' },
    { answers: [null, 500], told: 'unanswered' },
    { answers: [null, 429], told: 'unanswered' },
    { answers: [null, 401], told: 'unanswered' },
    { answers: [null, 403], told: 'unanswered' },
    { answers: [null, 409], told: 'unanswered' },
  ])('repeats a change that got no answer: $answers, then $told', async ({ answers, told }) => {
    const { client, engine } = setUp()
    const send = vi.spyOn(engine, 'send').mockImplementation(async (request) => {
      const status = answers[send.mock.calls.length - 1] ?? null
      if (status === null) throw new HttpEngineError('connection_error', request)
      return toResponse(request, status, new Headers(), '')
    })
    const changed = client.put(url(), { ifUnanswered: 'sendAgain' }).then(
      () => 'done',
      (error) => error.code,
    )
    expect(await changed).toBe(told)
    expect(send).toHaveBeenCalledTimes(answers.length)
  })

  it('rejects a cancelled request', async () => {
    const { client } = setUp()
    const cancelToken = new CancellationToken()
    const request = client.get(url({ hangs: true }), { cancelToken })
    cancelToken.cancel()
    await expect(request).rejects.toMatchObject({ code: 'request_cancelled' })
  })

  it('uploads to a signed URL without other credentials', async () => {
    const { client, sent } = setUp()
    // The upload itself fails in Node. This test only checks what the client sends.
    await client
      .putStream(url(), new Blob(['a']), { headers: { Authorization: 'x', 'X-Part': '1' } })
      .catch(() => {})
    expect(sent).toMatchObject([
      { method: 'PUT', headers: { 'x-part': '1' }, extra: { requiresAuth: false } },
    ])
    expect(sent[0]?.headers).not.toHaveProperty('authorization')
  })

  it('downloads from the given byte on, and sends the request only when the stream is read', async () => {
    const { client, sent } = setUp()
    const stream = client.getStream(url({ status: 206, parts: [[0, 'def']] }), { rangeStart: 3 })
    expect(sent).toEqual([])
    const chunks: Uint8Array[] = []
    for await (const chunk of stream) chunks.push(chunk)
    expect(await new Blob(chunks.map((chunk) => chunk.slice())).text()).toBe('def')
    expect(sent).toMatchObject([{ headers: { range: 'bytes=3-' }, extra: { requiresAuth: false } }])
    await expect(client.getStream(url({ status: 403 })).next()).rejects.toMatchObject({ code: 'forbidden' })
  })
})
