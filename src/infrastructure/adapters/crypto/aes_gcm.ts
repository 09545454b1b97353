import { concatBytes } from '@noble/curves/utils.js'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/ports/crypto_exception'

export type Bytes = Uint8Array<ArrayBuffer>

export const nonceLength = 12
export const tagLength = 16

const nothing = new Uint8Array()

/** Nonce, ciphertext and tag in one block. */
export async function sealBytes(plaintext: Bytes, key: Bytes, additionalData = nothing): Promise<Bytes> {
  const iv = crypto.getRandomValues(new Uint8Array(nonceLength))
  const aesKey = await crypto.subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt'])
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv, additionalData }, aesKey, plaintext)
  return concatBytes(iv, new Uint8Array(sealed))
}

export async function openBytes(block: Bytes, key: Bytes, additionalData = nothing): Promise<Bytes> {
  if (block.length < nonceLength + tagLength) throw new CryptoCorruptedException()
  const [iv, sealed] = [block.subarray(0, nonceLength), block.subarray(nonceLength)]
  const aesKey = await crypto.subtle.importKey('raw', key, 'AES-GCM', false, ['decrypt'])
  try {
    return new Uint8Array(
      await crypto.subtle.decrypt({ name: 'AES-GCM', iv, additionalData }, aesKey, sealed),
    )
  } catch (error) {
    const isWrongTag = error instanceof DOMException && error.name === 'OperationError'
    throw isWrongTag ? new CryptoKeyMismatchException() : error
  }
}
