import type { Bytes } from '@/infrastructure/keys/crypto/aes_gcm'

/** What a sealed piece is longer than its plaintext: its nonce in front and its tag behind. */
export const boxOverhead = 28
export const headerLength = 32

const magic = new TextEncoder().encode('TAMEDIA')
const version = 2
const largestFrame = 8 * 1024 * 1024
const largestFile = 1024 * 1024 * 1024

/**
 * A sealed file begins with this header. Frames follow, each sealed for itself, so that any part of the file can
 * be opened without the rest. The first files had neither: they are one single box.
 */
export interface MediaCipherHeader {
  /** Bytes of plaintext in each frame but the last. */
  readonly frameSize: number
  readonly plainLength: number
}

export function encodeHeader({ frameSize, plainLength }: MediaCipherHeader): Bytes {
  const bytes = new Uint8Array(headerLength)
  bytes.set(magic)
  bytes[magic.length] = version
  const view = new DataView(bytes.buffer)
  view.setUint32(8, frameSize)
  view.setBigInt64(12, BigInt(plainLength))
  return bytes
}

/** Null unless a file of this length can begin with these bytes. */
export function decodeHeader(bytes: Bytes, fileLength: number): MediaCipherHeader | null {
  if (bytes.length < headerLength || bytes[magic.length] !== version) return null
  if (magic.some((byte, index) => bytes[index] !== byte)) return null
  const view = new DataView(bytes.buffer, bytes.byteOffset)
  const header = { frameSize: view.getUint32(8), plainLength: Number(view.getBigInt64(12)) }
  const { frameSize, plainLength } = header
  if (frameSize === 0 || frameSize > largestFrame || plainLength < 0 || plainLength > largestFile) return null
  return cipherLength(header) === fileLength ? header : null
}

export function frameCount({ frameSize, plainLength }: MediaCipherHeader): number {
  return Math.ceil(plainLength / frameSize)
}

export function cipherLength(header: MediaCipherHeader): number {
  return headerLength + header.plainLength + frameCount(header) * boxOverhead
}

/** Where a frame's box begins in the file, and how long it is. */
export function boxOf({ frameSize, plainLength }: MediaCipherHeader, frame: number) {
  const length = Math.min(frameSize, plainLength - frame * frameSize) + boxOverhead
  return { start: headerLength + frame * (frameSize + boxOverhead), length }
}

/** Sealed with each frame, so that none can be moved or taken into another file. */
export function aadForFrame(header: Bytes, frame: number): Bytes {
  const bytes = new Uint8Array(headerLength + 8)
  bytes.set(header)
  new DataView(bytes.buffer).setBigUint64(headerLength, BigInt(frame))
  return bytes
}
