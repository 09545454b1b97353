/*
 * Tests encryption through the public methods of the service, in memory outside a browser and with
 * a real worker and files on disk inside one. `sealed` takes a file through the required order:
 * write, encrypt, replace. The tests then read it whole or in ranges, compare its bytes with the
 * format, or damage it and expect a certain error.
 */
import { describe, expect, it } from 'vitest'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import { sealBytes } from '@/infrastructure/keys/crypto/aes_gcm'
import { readKey } from '@/infrastructure/keys/crypto/key_bytes'
import { concatBytes } from '@/platform/files/bytes'
import { MemoryPrivateFiles } from '@/platform/files/memory_private_files'
import { PagePrivateFiles } from '@/platform/files/page_private_files'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { MediaEncryptionServiceImpl } from './media_encryption_service_impl'
import { mediaJobs } from './media_jobs'

const frame = 1024 * 1024
const inBrowser = 'document' in globalThis

function inMemory() {
  const files = new MemoryPrivateFiles()
  const jobs = mediaJobs(files)
  const worker = new JobWorker(() => inlineWorker(Object.values(jobs)))
  return { files, media: new MediaEncryptionServiceImpl(worker, jobs, files) }
}

function onDisk() {
  // One worker serves both the file access of the page and the encryption jobs.
  const worker = new JobWorker(
    () => new Worker(new URL('./media_worker.ts', import.meta.url), { type: 'module' }),
  )
  const files = new PagePrivateFiles(worker)
  return { files, media: new MediaEncryptionServiceImpl(worker, mediaJobs(new WorkerPrivateFiles()), files) }
}

function bytes(length: number): Uint8Array<ArrayBuffer> {
  const content = new Uint8Array(length)
  // Stored bytes wrap at 256, so `at * 7` alone would repeat every 256 bytes and make all whole
  // frames equal. The second term sets them apart: the first byte is 0 in frame 0 and 16 in frame
  // 1. Mixed-up frames are therefore noticed.
  for (let at = 0; at < length; at++) content[at] = at * 7 + (at >> 16)
  return content
}

/** Faster than the matchers of the test runner, which are slow for so many bytes. */
function isSame(some: Uint8Array, others: Uint8Array): boolean {
  for (let at = 0; at < some.length; at++) if (some[at] !== others[at]) return false
  // The loop ends with `some`, so longer `others` would pass without this comparison.
  return some.length === others.length
}

describe('an encrypted file', () => {
  const { files, media } = inBrowser ? onDisk() : inMemory()
  const key = media.generateFileKey()

  async function sealed(content: Uint8Array, onProgress?: (fraction: number) => void): Promise<string> {
    const path = crypto.randomUUID()
    await files.write(path, content)
    const size = await media.encrypt(path, key, onProgress)
    // The encrypted copy lies at a path of its own until `replace`, so the file itself is still
    // plain.
    expect(await media.isEncrypted(path, key)).toBe(false)
    await media.replace(path)
    expect([await files.size(path), await media.isEncrypted(path, key)]).toEqual([size, true])
    return path
  }

  async function windowOf(path: string, start: number, end: number) {
    const pieces: Uint8Array[] = []
    for await (const piece of media.decrypt(path, key, { start, end })) pieces.push(piece)
    return concatBytes(...pieces)
  }

  it('can be decrypted as a whole and in any range', async () => {
    // Three full frames and 10 bytes make four frames, hence four steps of progress. The file
    // takes 32 bytes of header, 3,145,738 of content and 4 * 28 for the boxes, together 3,145,882.
    const content = bytes(3 * frame + 10)
    const progress: number[] = []
    const path = await sealed(content, (fraction) => progress.push(fraction))
    expect(progress).toEqual(Array.from({ length: 4 }, (_, index) => (index + 1) / 4))
    expect(await files.size(path)).toBe(32 + content.length + 4 * 28)
    expect(await media.plaintextLength(path)).toBe(content.length)
    expect(isSame(await media.decryptToMemory(path, key), content)).toBe(true)
    // In order: everything, a range across the border of two frames, exactly one frame, a range
    // that reaches past the end, and one that begins at the end and is empty. `slice` cuts ranges
    // in the same way, so it gives the expected content.
    const windows = [
      [0, Number.POSITIVE_INFINITY],
      [frame - 5, frame + 5],
      [2 * frame, 3 * frame],
      [content.length - 3, content.length + 9],
      [content.length, content.length + 1],
    ] as const
    for (const [start, end] of windows) {
      expect(isSame(await windowOf(path, start, end), content.slice(start, end))).toBe(true)
    }
  })

  it('has the format that other clients read', async () => {
    const path = await sealed(new Uint8Array())
    // An empty file has no frames and consists of the header alone. The bytes 0, 16, 0, 0 are the
    // frame size of 1,048,576 with the high byte first. The zeros are the length in 8 bytes and 12
    // unused ones.
    const header = [...new TextEncoder().encode('TAMEDIA'), 2, 0, 16, 0, 0, ...Array(20).fill(0)]
    expect([...(await files.read(path))]).toEqual(header)
    expect(await media.decryptToMemory(path, key)).toHaveLength(0)
    const [plain, own] = [bytes(5), await sealed(bytes(5))]
    const [head, box] = [await files.read(own, 0, 32), await files.read(own, 32)]
    // Byte 19 is the last one of the length. The box has 5 bytes of content and 28 more.
    expect([head[19], box.length]).toEqual([5, 33])
    // Decrypts with the platform's own functions, so that a mistake made equally in sealing and
    // opening would show. The nonce is the first 12 bytes of the box, and the additional data is
    // the header followed by the frame number 0 in 8 bytes.
    const cipherKey = await crypto.subtle.importKey('raw', readKey(key), 'AES-GCM', false, ['decrypt'])
    const additionalData = new Uint8Array([...head, 0, 0, 0, 0, 0, 0, 0, 0])
    const parameters = { name: 'AES-GCM', iv: box.slice(0, 12), additionalData }
    expect(new Uint8Array(await crypto.subtle.decrypt(parameters, cipherKey, box.slice(12)))).toEqual(plain)
  })

  it('can also have the format of the first version', async () => {
    // Without a header, the file is a single box of 972 + 28 bytes. The range from 970 to 980
    // therefore ends after two bytes.
    await files.write('old', await sealBytes(bytes(972), readKey(key)))
    expect(await media.plaintextLength('old')).toBe(972)
    expect(await media.decryptToMemory('old', key)).toEqual(bytes(972))
    expect(await windowOf('old', 970, 980)).toEqual(bytes(972).slice(970))
  })

  // Cutting, extending or changing byte 19 makes the length in the header disagree with the file.
  // The header then does not count as one, and the file is taken for a single box, which fails to
  // decrypt. Byte 40 lies in the first box, so there the header stays valid. The last case has 20
  // bytes, fewer than the 28 of a nonce and a tag.
  it.each<[what: string, damage: (content: Uint8Array<ArrayBuffer>) => Uint8Array, error: unknown]>([
    ['cut off', (content) => content.slice(0, -1), CryptoKeyMismatchException],
    ['longer than it says', (content) => concatBytes(content, new Uint8Array(1)), CryptoKeyMismatchException],
    ['altered', (content) => content.with(40, (content[40] ?? 0) ^ 1), CryptoKeyMismatchException],
    ['given a false header', (content) => content.with(19, 6), CryptoKeyMismatchException],
    ['too short for a header and a tag', (content) => content.slice(0, 20), CryptoCorruptedException],
  ])('that is %s cannot be decrypted', async (_, damage, error) => {
    const path = await sealed(bytes(frame + 5))
    await files.write(path, damage(await files.read(path)))
    await expect(media.decryptToMemory(path, key)).rejects.toBeInstanceOf(error)
  })

  it('whose frames were swapped cannot be decrypted', async () => {
    // Two full frames have boxes of equal length, so the header still fits after the swap. Just
    // the frame number in the additional data reveals it.
    const path = await sealed(bytes(2 * frame))
    const content = await files.read(path)
    const second = 32 + frame + 28
    const [header, rest] = [content.subarray(0, 32), content.subarray(32, second)]
    await files.write(path, concatBytes(header, content.subarray(second), rest))
    for (const start of [0, frame]) {
      await expect(windowOf(path, start, start + 1)).rejects.toBeInstanceOf(CryptoKeyMismatchException)
    }
  })

  it('does not remain if the encryption fails', async () => {
    await files.write('folder/plain', bytes(10))
    await expect(media.encrypt('folder/plain', 'no key')).rejects.toBeInstanceOf(CryptoCorruptedException)
    expect(await files.list('folder')).toEqual(['plain'])
    // The size of a missing file is asked before anything is written, so the original error
    // arrives and no target is left.
    await expect(media.encrypt('folder/none', key)).rejects.toMatchObject({ reason: 'not_found' })
    expect(await files.list('folder')).toEqual(['plain'])
  })
})
