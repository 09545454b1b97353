import { describe, expect, inject, it, vi } from 'vitest'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import type { EchoAnswer } from './echo_server.setup'
import { HttpEngine } from './http_engine'
import type { HttpEngineError, HttpEngineRequest } from './http_message'

const server = inject('echoServer')
const get = (answer?: EchoAnswer): HttpEngineRequest => ({
  method: 'GET',
  url: answer ? `${server}/?answer=${encodeURIComponent(JSON.stringify(answer))}` : server,
})
const errorOf = (sent: Promise<unknown>) =>
  sent.then(
    () => null,
    (error: HttpEngineError) => error,
  )

describe('HttpEngine', () => {
  const engine = new HttpEngine()
  const hurried = new HttpEngine(1000)

  it('sends JSON and its headers, and decodes what comes back', async () => {
    const { status, data } = await engine.send({
      method: 'POST',
      url: `${server}/chats`,
      headers: { 'accept-language': 'fa' },
      body: { text: 'سلام', missing: undefined, none: null },
    })
    expect(status).toBe(200)
    expect(data).toMatchObject({
      method: 'POST',
      body: '{"text":"سلام","none":null}',
      headers: {
        accept: 'application/json',
        'accept-language': 'fa',
        'content-type': 'application/json; charset=UTF-8',
      },
    })
  })

  it.each<[what: string, answer: EchoAnswer, data: unknown]>([
    [
      'JSON in pieces',
      {
        parts: [
          [0, '{"a":'],
          [10, '[1]}'],
        ],
      },
      { a: [1] },
    ],
    ['another type than JSON', { headers: { 'content-type': 'text/plain' }, parts: [[0, '"12"']] }, '"12"'],
    ['broken JSON', { parts: [[0, '{"a"']] }, '{"a"'],
    ['no body', { status: 204 }, null],
  ])('reads %s', async (_, answer, data) => {
    expect((await engine.send(get(answer))).data).toEqual(data)
  })

  it("throws an error with the answer's body if the status is an error", async () => {
    const error = await errorOf(engine.send(get({ status: 422, parts: [[0, '{"code":"taken"}']] })))
    expect(error).toMatchObject({ kind: 'bad_response', response: { status: 422, data: { code: 'taken' } } })
  })

  it('waits as long as parts of an answer keep arriving, and no longer', async () => {
    const slow = { parts: Array.from({ length: 4 }, (): [number, string] => [300, '1']) }
    expect((await hurried.send(get(slow))).data).toBe(1111)
    expect(await errorOf(hurried.send(get({ parts: [[0, '1']], hangs: true })))).toMatchObject({
      kind: 'receive_timeout',
    })
  })

  it('times out even if `fetch` ignores that it was aborted', async () => {
    vi.stubGlobal('fetch', async () => new Response(new ReadableStream()))
    const failed = await errorOf(new HttpEngine(1).send(get()))
    vi.unstubAllGlobals()
    expect(failed).toMatchObject({ kind: 'receive_timeout' })
  })

  it('distinguishes a refused connection from a cancelled request', async () => {
    expect(await errorOf(engine.send({ method: 'GET', url: 'http://127.0.0.1:9/' }))).toMatchObject({
      kind: 'connection_error',
    })
    const cancel = new AbortController()
    const sent = errorOf(engine.send({ ...get({ hangs: true }), signal: cancel.signal }))
    setTimeout(() => cancel.abort(), 50)
    expect(await sent).toMatchObject({ kind: 'cancelled' })
    expect(await errorOf(engine.send({ ...get(), signal: cancel.signal }))).toMatchObject({
      kind: 'cancelled',
    })
  })

  it('streams a body, without a timeout while its reader is busy', async () => {
    const { chunks = [] } = await hurried.send({
      ...get({
        parts: [
          [0, 'ab'],
          [50, 'cd'],
        ],
      }),
      responseType: 'stream',
    })
    let text = ''
    for await (const chunk of chunks) {
      text += new TextDecoder().decode(chunk)
      await new Promise((resolve) => setTimeout(resolve, 1100))
    }
    expect(text).toBe('abcd')
  })

  it('keeps the asynchronous context of the caller in its interceptors', async () => {
    const account = new AsyncVariable<string>('account')
    const intercepted = new HttpEngine()
    const seen: (string | undefined)[] = []
    intercepted.interceptors.push({
      async onRequest(request) {
        seen.push(account.get())
        return request
      },
      async onError(error) {
        seen.push(account.get())
        throw error
      },
    })
    await account.run('a', () => errorOf(intercepted.send(get({ status: 401 }))))
    expect(seen).toEqual(['a', 'a'])
  })
})
