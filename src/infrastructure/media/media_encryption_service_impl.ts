/*
 * Encrypts and decrypts media files by sending jobs to a worker, and decides here how many frames
 * each job covers. `encrypt` writes a copy beside the original, and `replace` then puts it in the
 * original's place, so a failure before that leaves the original as it was. Reading asks for the
 * length and window size first, then fetches pieces job by job.
 */
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import { encodeBase64 } from '@/core/json/base64'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import { type FilePath, sealedPath } from '@/domain/media/file_path'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { JobWorker } from '@/platform/workers/job_worker'
import { cipherLength, frameCount } from './media_cipher_header'
import type { MediaJobs } from './media_jobs'

/**
 * Stored in the header of each new file. Readers take it from there, so files with another frame
 * size stay readable, up to the limit that `decodeHeader` sets.
 */
const frameSize = 1024 * 1024
/** A large file is encrypted in several jobs, so that pictures and playing videos do not have to wait for all of it. */
const framesSealedAtOnce = 32
/** How many frames a job decrypts together. All of them are in memory at the same time. */
const framesOpenedAtOnce = 8

export class MediaEncryptionServiceImpl extends MediaEncryptionService {
  constructor(
    private readonly worker: JobWorker,
    private readonly jobs: MediaJobs,
    private readonly files: PrivateFiles,
  ) {
    super()
  }

  generateFileKey(): string {
    return encodeBase64(crypto.getRandomValues(new Uint8Array(32)))
  }

  async encrypt(path: FilePath, key: string, onProgress?: (fraction: number) => void): Promise<number> {
    const target = sealedPath(path)
    const header = { frameSize, plainLength: await this.files.size(path) }
    const frames = frameCount(header)
    try {
      // The first round also runs without any frames, because that job writes the header, which is
      // all that an empty file has. 70 frames give the jobs [0, 32), [32, 64) and [64, 70). They
      // run in turn, since the first one also sets the size of the target.
      for (let first = 0; first === 0 || first < frames; first += framesSealedAtOnce) {
        const end = Math.min(first + framesSealedAtOnce, frames)
        await this.worker.run(
          this.jobs.seal,
          { source: path, target, key, header, first, end },
          { onProgress: (done) => onProgress?.(done / frames) },
        )
      }
      return cipherLength(header)
    } catch (error) {
      // Removes the incomplete copy, then passes the error on unchanged.
      await this.files.delete(target)
      throw error
    }
  }

  write(path: FilePath, content: Blob, key: string): Promise<number> {
    const header = { frameSize, plainLength: content.size }
    return this.worker.run(this.jobs.write, { path, content, key, header })
  }

  replace(path: FilePath): Promise<void> {
    return this.files.rename(sealedPath(path), path)
  }

  async isEncrypted(path: FilePath, key: string): Promise<boolean> {
    try {
      // One byte is enough, because a frame can only be decrypted as a whole, and a wrong key or
      // altered data makes that fail. Other errors, such as a missing file, say nothing about
      // encryption and are passed on.
      await this.worker.run(this.jobs.open, { path, key, start: 0, end: 1 })
      return true
    } catch (error) {
      if (error instanceof CryptoCorruptedException || error instanceof CryptoKeyMismatchException)
        return false
      throw error
    }
  }

  async plaintextLength(path: FilePath): Promise<number> {
    return (await this.worker.run(this.jobs.info, path)).length
  }

  decryptToMemory(path: FilePath, key: string): Promise<Uint8Array<ArrayBuffer>> {
    return this.worker.run(this.jobs.openWhole, { path, key })
  }

  async *decrypt(
    path: FilePath,
    key: string,
    { start, end } = { start: 0, end: Number.POSITIVE_INFINITY },
  ): AsyncGenerator<Uint8Array<ArrayBuffer>> {
    // The window is one frame, or the whole content for a file without a header, which is then
    // decrypted by a single job.
    const { length, windowSize } = await this.worker.run(this.jobs.info, path)
    const last = Math.min(end, length)
    // The first job decrypts a single frame, so that it ends soon. The next ones decrypt several.
    let frames = 1
    for (let at = start; at < last; ) {
      // Ends each job at a frame border, so that no frame is decrypted twice. From byte 5 with
      // frames of 1 MiB, the first job ends at 1 MiB and the second at 9 MiB, unless `last` comes
      // earlier.
      const next = Math.min(last, (Math.floor(at / windowSize) + frames) * windowSize)
      // The next job starts after the consumer has taken these pieces, so a slow reader does not
      // fill the memory.
      yield* await this.worker.run(this.jobs.open, { path, key, start: at, end: next })
      at = next
      frames = framesOpenedAtOnce
    }
  }
}
