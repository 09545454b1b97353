import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import { concatBytes } from '@/platform/files/bytes'

export type Bytes = Uint8Array<ArrayBuffer>

export const nonceLength = 12
export const tagLength = 16

const nothing = new Uint8Array()

/** Imports a key for `seal` and `open`. `sealBytes` and `openBytes` import their key themselves. */
export function importKey(key: Bytes): Promise<CryptoKey> {
  return crypto.subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt', 'decrypt'])
}

/** Encrypts with a random nonce. Returns the nonce, and the ciphertext with its tag at the end. */
export async function seal(
  plaintext: Bytes,
  key: CryptoKey,
  additionalData = nothing,
): Promise<[nonce: Bytes, sealed: Bytes]> {
  const iv = crypto.getRandomValues(new Uint8Array(nonceLength))
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv, additionalData }, key, plaintext)
  return [iv, new Uint8Array(sealed)]
}

export async function open(block: Bytes, key: CryptoKey, additionalData = nothing): Promise<Bytes> {
  if (block.length < nonceLength + tagLength) throw new CryptoCorruptedException()
  const [iv, sealed] = [block.subarray(0, nonceLength), block.subarray(nonceLength)]
  try {
    return new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-GCM', iv, additionalData }, key, sealed))
  } catch (error) {
    const isWrongTag = error instanceof DOMException && error.name === 'OperationError'
    throw isWrongTag ? new CryptoKeyMismatchException() : error
  }
}

/** Encrypts the bytes. Returns nonce, ciphertext and tag in one block. */
export async function sealBytes(plaintext: Bytes, key: Bytes): Promise<Bytes> {
  return concatBytes(...(await seal(plaintext, await importKey(key))))
}

export async function openBytes(block: Bytes, key: Bytes): Promise<Bytes> {
  return open(block, await importKey(key))
}
