import type { Bytes } from '@/infrastructure/keys/crypto/aes_gcm'

/**
 * By how many bytes a box (an encrypted frame) is longer than its plaintext: the nonce in front and the tag at the end.
 */
export const boxOverhead = 28
export const headerLength = 32

const magic = new TextEncoder().encode('TAMEDIA')
const version = 2
const largestFrame = 8 * 1024 * 1024
const largestFile = 1024 * 1024 * 1024

/**
 * An encrypted file begins with this header. Frames follow, each encrypted separately, so that any part of the file can
 * be decrypted without the rest. Files of the first version have neither: they consist of a single box.
 */
export interface MediaCipherHeader {
  /** Bytes of plaintext in each frame except the last one. */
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

/** Returns null if the bytes are no valid header for a file of this length. */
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

/** Returns where the box of a frame begins in the file, and how long it is. */
export function boxOf({ frameSize, plainLength }: MediaCipherHeader, frame: number) {
  const length = Math.min(frameSize, plainLength - frame * frameSize) + boxOverhead
  return { start: headerLength + frame * (frameSize + boxOverhead), length }
}

/**
 * The additional authenticated data of a frame: the header, and the number of the frame. It prevents the header from
 * being altered, and frames from being moved within the file.
 */
export function aadForFrame(header: Bytes, frame: number): Bytes {
  const bytes = new Uint8Array(headerLength + 8)
  bytes.set(header)
  new DataView(bytes.buffer).setBigUint64(headerLength, BigInt(frame))
  return bytes
}
