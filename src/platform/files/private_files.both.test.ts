import { describe, expect, it } from 'vitest'
import { JobWorker } from '@/platform/workers/job_worker'
import { MemoryPrivateFiles } from './memory_private_files'
import { PagePrivateFiles } from './page_private_files'
import { PrivateFileError } from './private_files'

const text = (value: string) => new TextEncoder().encode(value)
const inBrowser = 'document' in globalThis
const startWorker = () => new Worker(new URL('./test/files_worker.ts', import.meta.url), { type: 'module' })

describe.each([
  { name: 'MemoryPrivateFiles', files: new MemoryPrivateFiles() },
  ...(inBrowser
    ? [{ name: 'PagePrivateFiles', files: new PagePrivateFiles(new JobWorker(startWorker)) }]
    : []),
])('$name', ({ files }) => {
  const folder = crypto.randomUUID()
  const read = async (path: string, start?: number, end?: number) =>
    new TextDecoder().decode(await files.read(path, start, end))

  it('writes whole files, at offsets and at the end, and reads parts of them', async () => {
    const path = `${folder}/a/b/letters`
    await files.write(path, text('xabcdx').subarray(1, 5))
    await files.writeAt(path, 2, [text('CD'), text('E')])
    await files.append(path, text('f'))
    expect(await read(path)).toBe('abCDEf')
    expect(await read(path, 1, 3)).toBe('bC')
    expect(await read(path, 4, 100)).toBe('Ef')
    expect(await read(path, 9)).toBe('')
    expect(await files.size(path)).toBe(6)

    await files.write(path, new Blob(['new']))
    expect(await (await files.readBlob(path)).text()).toBe('new')
    await files.writeAt(`${folder}/gap`, 2, [text('z')])
    expect([...(await files.read(`${folder}/gap`))]).toEqual([0, 0, 122])
  })

  it('moves a file to another path, even if a file exists there', async () => {
    await files.write(`${folder}/old`, text('old'))
    await files.write(`${folder}/old.temp`, text('new'))
    await files.rename(`${folder}/old.temp`, `${folder}/old`)
    await files.rename(`${folder}/old`, `${folder}/moved/there`)
    expect(await read(`${folder}/moved/there`)).toBe('new')
    expect(await files.exists(`${folder}/old`)).toBe(false)
    expect(await files.exists(`${folder}/old.temp`)).toBe(false)
  })

  it('lists and deletes folders, without an error if there are none', async () => {
    await files.write(`${folder}/list/a`, text('a'))
    await files.write(`${folder}/list/b/c`, text('c'))
    expect((await files.list(`${folder}/list`)).sort()).toEqual(['a', 'b'])
    await files.delete(`${folder}/list`)
    await files.delete(`${folder}/list`)
    expect(await files.list(`${folder}/list`)).toEqual([])
    expect(await files.exists(`${folder}/list/b/c`)).toBe(false)
    await files.write(`${folder}/list/b/c`, text('again'))
    expect(await read(`${folder}/list/b/c`)).toBe('again')
  })

  it('gives the reason when it refuses a path or does not find a file', async () => {
    for (const path of ['', '/a', 'a/', 'a//b', '../a', 'a/./b', 'a\\b', 'a\u0000', 'a\nb']) {
      await expect(files.append(path, text('x')), path).rejects.toMatchObject({ reason: 'invalid_path' })
      await expect(files.read(path), path).rejects.toMatchObject({ reason: 'invalid_path' })
    }
    const missing = [files.read(`${folder}/no`), files.rename(`${folder}/no`, `${folder}/yes`)]
    for (const result of await Promise.allSettled(missing)) {
      expect(result).toMatchObject({ reason: expect.any(PrivateFileError) })
      expect(result).toMatchObject({ reason: { reason: 'not_found' } })
    }
  })
})
