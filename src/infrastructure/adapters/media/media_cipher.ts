import { CryptoCorruptedException } from '@/domain/ports/crypto_exception'
import type { OpenFile } from '@/platform/files/open_file'
import { type Bytes, open, seal } from '../crypto/aes_gcm'
import {
  aadForFrame,
  boxOf,
  boxOverhead,
  decodeHeader,
  encodeHeader,
  headerLength,
  type MediaCipherHeader,
} from './media_cipher_header'

/** Seals the frames [first, end) of a file into another one. */
export async function sealFrames(
  { source, target, key }: { source: OpenFile; target: OpenFile; key: CryptoKey },
  header: MediaCipherHeader,
  { first, end }: { first: number; end: number },
  onProgress: (done: number) => void,
): Promise<void> {
  const headerBytes = encodeHeader(header)
  if (first === 0) target.write(0, headerBytes)
  let done = first
  // The cipher takes a copy before it begins.
  const buffer = new Uint8Array(header.frameSize)
  await forFrames(first, end, async (frame) => {
    const { start, length } = boxOf(header, frame)
    const plaintext = buffer.subarray(0, length - boxOverhead)
    readExactly(source, frame * header.frameSize, plaintext)
    const [nonce, sealed] = await seal(plaintext, key, aadForFrame(headerBytes, frame))
    target.write(start, nonce)
    target.write(start + nonce.length, sealed)
    done += 1
    onProgress(done)
  })
}

/** What the file holds, and how much of it opens at once. */
export function plaintextInfo(file: OpenFile): { length: number; windowSize: number } {
  const header = readHeader(file)
  if (header) return { length: header.plainLength, windowSize: header.frameSize }
  const length = file.size - boxOverhead
  if (length < 0) throw new CryptoCorruptedException()
  return { length, windowSize: Math.max(1, length) }
}

/** The plaintext in the window [start, end), as far as there is any, in one piece for each frame. */
export async function openWindow(
  file: OpenFile,
  key: CryptoKey,
  start: number,
  end: number,
): Promise<Bytes[]> {
  const header = readHeader(file)
  if (!header) {
    const plaintext = await open(readExactly(file, 0, new Uint8Array(file.size)), key)
    return [plaintext.subarray(start, end)]
  }
  const { frameSize, plainLength } = header
  const last = Math.min(end, plainLength)
  if (start >= last) return []

  const headerBytes = readExactly(file, 0, new Uint8Array(headerLength))
  const buffer = new Uint8Array(Math.min(frameSize, plainLength) + boxOverhead)
  const pieces: Bytes[] = []
  const first = Math.floor(start / frameSize)
  await forFrames(first, Math.ceil(last / frameSize), async (frame) => {
    const box = boxOf(header, frame)
    const sealed = readExactly(file, box.start, buffer.subarray(0, box.length))
    const plaintext = await open(sealed, key, aadForFrame(headerBytes, frame))
    const from = frame * frameSize
    pieces[frame - first] = plaintext.subarray(Math.max(0, start - from), last - from)
  })
  return pieces
}

/** Works on two frames at a time: one is read or written while the other is sealed or opened. */
async function forFrames(first: number, end: number, work: (frame: number) => Promise<void>): Promise<void> {
  let previous = Promise.resolve()
  for (let frame = first; frame < end; frame++) {
    const running = work(frame)
    // It is awaited in the next round; until then nobody else would.
    running.catch(() => {})
    await previous
    previous = running
  }
  await previous
}

function readHeader(file: OpenFile): MediaCipherHeader | null {
  const { size } = file
  return size < headerLength ? null : decodeHeader(readExactly(file, 0, new Uint8Array(headerLength)), size)
}

function readExactly(file: OpenFile, at: number, bytes: Bytes): Bytes {
  if (file.read(at, bytes) !== bytes.length) throw new CryptoCorruptedException()
  return bytes
}
