import { expect, it } from 'vitest'
import { PagePrivateFiles } from './page_private_files'

it('says when there is no room, and leaves the file as it was', async () => {
  const files = new PagePrivateFiles()
  const path = `${crypto.randomUUID()}/download`
  await files.append(path, new Uint8Array([1, 2, 3]))
  const beyondAnyQuota = 2 ** 45
  await expect(files.writeAt(path, beyondAnyQuota, new Uint8Array([4]))).rejects.toMatchObject({
    name: 'PrivateFileError',
    reason: 'no_space',
  })
  expect([...(await files.read(path))]).toEqual([1, 2, 3])
})
