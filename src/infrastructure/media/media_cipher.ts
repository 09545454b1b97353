import { CryptoCorruptedException } from '@/domain/keys/crypto_exception'
import { type Bytes, open, seal } from '@/infrastructure/keys/crypto/aes_gcm'
import type { OpenFile } from '@/platform/files/open_file'
import {
  aadForFrame,
  boxOf,
  boxOverhead,
  cipherLength,
  decodeHeader,
  encodeHeader,
  headerLength,
  type MediaCipherHeader,
} from './media_cipher_header'

type Readable = Pick<OpenFile, 'read'>

/** Encrypts the frames [first, end) of a file into another file. */
export async function sealFrames(
  { source, target, key }: { source: Readable; target: OpenFile; key: CryptoKey },
  header: MediaCipherHeader,
  { first, end }: { first: number; end: number },
  onProgress: (done: number) => void,
): Promise<void> {
  const headerBytes = encodeHeader(header)
  if (first === 0) {
    // Reserves the full size at once, so that the file does not have to grow with every frame.
    target.truncate(cipherLength(header))
    target.write(0, headerBytes)
  }
  const sealFrame = (frame: number) => {
    const { length } = boxOf(header, frame)
    const plaintext = readExactly(source, frame * header.frameSize, scratch(length - boxOverhead))
    return seal(plaintext, key, aadForFrame(headerBytes, frame))
  }
  let sealing = sealFrame(first)
  for (let frame = first; frame < end; frame++) {
    const [nonce, sealed] = await sealing
    // The cipher has a thread of its own: it encrypts the next frame while this one is written.
    if (frame + 1 < end) sealing = sealFrame(frame + 1)
    const { start, length } = boxOf(header, frame)
    const box = scratch(length)
    box.set(nonce)
    box.set(sealed, nonce.length)
    target.write(start, box)
    onProgress(frame + 1)
  }
}

/** Returns the length of the plaintext, and how many bytes of it are decrypted together. */
export function plaintextInfo(file: OpenFile): { length: number; windowSize: number } {
  const header = readHeader(file)
  if (header) return { length: header.plainLength, windowSize: header.frameSize }
  const length = file.size - boxOverhead
  if (length < 0) throw new CryptoCorruptedException()
  return { length, windowSize: Math.max(1, length) }
}

/** Decrypts the range [start, end) of the plaintext, as far as it exists. Returns one piece for each frame. */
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
  const pieces: Bytes[] = []
  for (let frame = Math.floor(start / frameSize); frame * frameSize < last; frame++) {
    const box = boxOf(header, frame)
    const sealed = readExactly(file, box.start, scratch(box.length))
    const plaintext = await open(sealed, key, aadForFrame(headerBytes, frame))
    const from = frame * frameSize
    pieces.push(plaintext.subarray(Math.max(0, start - from), last - from))
  }
  return pieces
}

let memory = new Uint8Array()

/**
 * Returns a buffer that the next call uses again. This is safe, because the cipher and the disk copy its content at
 * once. A new buffer for each frame would take more time than the copying.
 */
function scratch(length: number): Bytes {
  if (memory.length < length) memory = new Uint8Array(length)
  return memory.subarray(0, length)
}

function readHeader(file: OpenFile): MediaCipherHeader | null {
  const { size } = file
  return size < headerLength ? null : decodeHeader(readExactly(file, 0, new Uint8Array(headerLength)), size)
}

function readExactly(file: Readable, at: number, bytes: Bytes): Bytes {
  if (file.read(at, bytes) !== bytes.length) throw new CryptoCorruptedException()
  return bytes
}
