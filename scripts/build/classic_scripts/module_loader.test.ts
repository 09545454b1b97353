import { expect, it } from 'vitest'
import { ModuleLoader, type RegisteredModule } from './module_loader'

/** Simulates files on a web server, which call `register` when they run. */
function serve(files: Record<string, RegisteredModule>) {
  const requests: string[] = []
  const loader = new ModuleLoader(async (url) => {
    const name = url.replace('http://host/assets/', '')
    requests.push(name)
    const file = files[name]
    if (!file) throw new Error(`No ${name}`)
    loader.register(url, ...file)
  })
  return { requests, load: (name: string) => loader.import(`http://host/assets/${name}`) }
}

it('runs each module once, and after its imports', async () => {
  const ran: string[] = []
  const module = (name: string, ...imports: string[]): RegisteredModule => [
    imports.map((file) => `./${file}`),
    () => ({ execute: () => void ran.push(name) }),
  ]
  const { load, requests } = serve({
    page: module('page', 'shared', 'view'),
    view: module('view', 'shared'),
    shared: module('shared'),
    other: module('other', 'view'),
  })
  await Promise.all([load('page'), load('other')])
  expect(ran).toEqual(['shared', 'view', 'page', 'other'])
  expect(requests.toSorted()).toEqual(['other', 'page', 'shared', 'view'])
})

it('passes changed exports on to importing modules, even if two modules import each other', async () => {
  let seen: unknown
  const { load } = serve({
    counter: [
      ['./reader'],
      (share) => ({
        execute: () => {
          share('count', 1)
          share({ increase: () => share('count', 2) })
        },
      }),
    ],
    reader: [
      ['./counter'],
      (share) => ({
        setters: [({ count }) => (seen = count)],
        execute: () => share('read', () => seen),
      }),
    ],
  })
  const { increase } = (await load('counter')) as { increase: () => void }
  const { read } = (await load('reader')) as { read: () => unknown }
  expect(read()).toBe(1)
  increase()
  expect(read()).toBe(2)
})

it('retries a file that failed to load, once another import needs it', async () => {
  const files: Record<string, RegisteredModule> = {
    page: [['./view'], (share) => ({ execute: () => share('isThere', true) })],
  }
  const { load, requests } = serve(files)
  await expect(load('page')).rejects.toThrow('No view')
  files.view = [[], () => ({})]
  expect(await load('page')).toEqual({ isThere: true })
  expect(requests).toEqual(['page', 'view', 'view'])
})
