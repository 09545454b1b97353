import { expect, inject, it } from 'vitest'
import { HttpEngine } from './http_engine'

const server = inject('echoServer')
const engine = new HttpEngine()

const untyped = expect.not.objectContaining({ 'content-type': expect.anything() })

it.each<[what: string, body: Blob | Uint8Array, headers: Record<string, string>, received: unknown]>([
  ['a Blob without its own type', new Blob(['part'], { type: 'image/png' }), {}, untyped],
  [
    'a Blob as the type asked for',
    new Blob(['part']),
    { 'content-type': 'video/mp4' },
    expect.objectContaining({ 'content-type': 'video/mp4' }),
  ],
  ['bytes', new TextEncoder().encode('part'), {}, untyped],
])('uploads %s', async (_, body, headers, received) => {
  const { data } = await engine.send({ method: 'PUT', url: server, body, headers })
  expect(data).toMatchObject({ method: 'PUT', body: 'part', headers: received })
})

it('reports how many bytes have been sent', async () => {
  const progress: [number, number][] = []
  const size = 5_000_000
  await engine.send({
    method: 'PUT',
    url: `${server}/?answer={}`,
    body: new Blob([new Uint8Array(size)]),
    onSendProgress: (sent, total) => progress.push([sent, total]),
  })
  expect(progress.at(-1)).toEqual([size, size])
})

it('fails with the right error: refused, cancelled or without an answer', async () => {
  const put = (url: string, signal?: AbortSignal, by = engine) =>
    by.send({ method: 'PUT', url, body: new Blob(['part']), signal }).catch((error) => error)
  const hanging = `${server}/?answer={"hangs":true}`
  const cancel = new AbortController()
  setTimeout(() => cancel.abort(), 50)
  expect(await put('http://127.0.0.1:9/')).toMatchObject({ kind: 'connection_error' })
  expect(await put(`${server}/?answer={"status":403}`)).toMatchObject({
    kind: 'bad_response',
    response: { status: 403 },
  })
  expect(await put(hanging, cancel.signal)).toMatchObject({ kind: 'cancelled' })
  expect(await put(hanging, cancel.signal)).toMatchObject({ kind: 'cancelled' })
  expect(await put(hanging, undefined, new HttpEngine(1500))).toMatchObject({ kind: 'receive_timeout' })
})

it('waits for the answer while a slow line may still move what the system has buffered', async () => {
  const hurried = new HttpEngine(1000)
  const url = `${server}/?answer={"parts":[[2500,"1"]]}`
  const body = new Uint8Array(64 * 1024)
  expect((await hurried.send({ method: 'PUT', url, body })).data).toBe(1)
})

it('sends small files one after another, and large ones beside them', async () => {
  const arrived: string[] = []
  const put = async (name: string, size: number, answer = '{}', signal?: AbortSignal) => {
    const url = `${server}/?answer=${answer}`
    await engine.send({ method: 'PUT', url, body: new Uint8Array(size), signal })
    arrived.push(name)
  }
  const [first, second] = [new AbortController(), new AbortController()]
  const hanging = put('first', 1, '{"hangs":true}', first.signal)
  const waiting = put('second', 1, '{}', second.signal)
  const small = put('small', 1)
  await put('large', 2_000_000)
  expect(arrived).toEqual(['large'])
  second.abort()
  await expect(waiting).rejects.toMatchObject({ kind: 'cancelled' })
  first.abort()
  await expect(hanging).rejects.toMatchObject({ kind: 'cancelled' })
  await small
})
