import { createHash, randomUUID } from 'node:crypto'
import type { Frame } from '../frame/service.ts'

/** A file that is stored, or still being uploaded. */
export interface StoredFile {
  readonly id: string
  readonly ownerId: string
  readonly fileName: string
  readonly mimeType: string
  readonly size: number
  readonly isPublic: boolean
  readonly encryptionType: string | null
  readonly sessionId: string
  readonly createdAt: number
  readonly expiresAt: number | null
  /** The MD5 hashes of the parts that have arrived, by the number of the part. */
  readonly parts: Record<number, string>
  completedAt: number | null
}

export const partSize = 1024 * 1024

export const partsOf = ({ size }: StoredFile) => Math.max(1, Math.ceil(size / partSize))

/** Returns an id that sorts after earlier ones: clients take the photo with the greatest id for the newest. */
export function fileIdAt(time: number): string {
  const digits = time.toString(16).padStart(12, '0')
  return `${digits.slice(0, 8)}-${digits.slice(8)}-7${randomUUID().slice(15)}`
}

interface NewFile {
  id?: string
  ownerId: string
  fileName: string
  mimeType: string
  content: Uint8Array
  encryptionType?: string
}

/** Stores a file that no client has uploaded. By default, everybody who knows its id may fetch it. */
export function storeFile(
  { bytes, state, now }: Pick<Frame, 'bytes' | 'state' | 'now'>,
  { content, id = fileIdAt(now()), encryptionType = 'e2ee', ...given }: NewFile,
): StoredFile {
  const file: StoredFile = {
    ...given,
    id,
    size: content.length,
    isPublic: false,
    encryptionType,
    sessionId: randomUUID(),
    createdAt: now(),
    expiresAt: null,
    parts: {},
    completedAt: now(),
  }
  for (let part = 1; part <= partsOf(file); part += 1) {
    const piece = content.slice((part - 1) * partSize, part * partSize)
    bytes.write(`${file.id}.${part}`, piece)
    file.parts[part] = createHash('md5').update(piece).digest('hex')
  }
  state.table<StoredFile>('files').set(file.id, file)
  return file
}

export function deleteFile({ bytes, state }: Pick<Frame, 'bytes' | 'state'>, id: string) {
  const files = state.table<StoredFile>('files')
  for (const part of Object.keys(files.get(id)?.parts ?? {})) bytes.delete(`${id}.${part}`)
  files.delete(id)
}
