import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import type { FilePath } from '@/domain/media/file_path'
import { importKey } from '@/infrastructure/keys/crypto/aes_gcm'
import { readKey } from '@/infrastructure/keys/crypto/key_bytes'
import { concatBytes } from '@/platform/files/bytes'
import type { OpenableFiles, OpenFile } from '@/platform/files/open_file'
import { PrivateFileError } from '@/platform/files/private_files'
import { defineJob, type JobContext } from '@/platform/workers/job'
import { openWindow, plaintextInfo, sealFrames } from './media_cipher'
import { cipherLength, frameCount, type MediaCipherHeader } from './media_cipher_header'

interface SealRequest {
  readonly source: FilePath
  readonly target: FilePath
  readonly key: string
  readonly header: MediaCipherHeader
  readonly first: number
  readonly end: number
}

interface WriteRequest {
  readonly path: FilePath
  readonly content: Blob
  readonly key: string
  readonly header: MediaCipherHeader
}

interface OpenRequest {
  readonly path: FilePath
  readonly key: string
  readonly start: number
  readonly end: number
}

const errors = { PrivateFileError, CryptoCorruptedException, CryptoKeyMismatchException }

export type MediaJobs = ReturnType<typeof mediaJobs>

/** The jobs with which the media worker encrypts and decrypts files. */
export function mediaJobs(files: OpenableFiles) {
  async function open(path: FilePath, key: string, start: number, end: number) {
    const cipherKey = await importKey(readKey(key))
    return files.openToRead(path, (file) => openWindow(file, cipherKey, start, end))
  }

  return {
    seal: defineJob(
      'sealFrames',
      async ({ source, target, key, header, ...frames }: SealRequest, context: JobContext<number>) => {
        const cipherKey = await importKey(readKey(key))
        await files.openToRead(source, (from) =>
          files.openToWrite(target, (to) =>
            sealFrames({ source: from, target: to, key: cipherKey }, header, frames, context.report),
          ),
        )
      },
      errors,
    ),

    write: defineJob(
      'writeSealed',
      async ({ path, content, key, header }: WriteRequest) => {
        const cipherKey = await importKey(readKey(key))
        const source = readable(new Uint8Array(await content.arrayBuffer()))
        const frames = { first: 0, end: frameCount(header) }
        await files.openToWrite(path, (target) =>
          sealFrames({ source, target, key: cipherKey }, header, frames, () => {}),
        )
        return cipherLength(header)
      },
      errors,
    ),

    info: defineJob(
      'plaintextInfo',
      (path: FilePath) => files.openToRead(path, async (file) => plaintextInfo(file)),
      errors,
    ),

    open: defineJob(
      'openWindow',
      async ({ path, key, start, end }: OpenRequest, context: JobContext) => {
        const pieces = await open(path, key, start, end)
        context.transfer(...pieces.map(({ buffer }) => buffer))
        return pieces
      },
      errors,
    ),

    openWhole: defineJob(
      'openWhole',
      async ({ path, key }: Pick<OpenRequest, 'path' | 'key'>, context: JobContext) => {
        const pieces = await open(path, key, 0, Number.POSITIVE_INFINITY)
        const [first = new Uint8Array()] = pieces
        const plaintext = pieces.length > 1 ? concatBytes(...pieces) : first
        context.transfer(plaintext.buffer)
        return plaintext
      },
      errors,
    ),
  }
}

function readable(content: Uint8Array): Pick<OpenFile, 'read'> {
  return {
    read(offset, bytes) {
      const window = content.subarray(offset, offset + bytes.length)
      bytes.set(window)
      return window.length
    },
  }
}
