import { encodeBase64 } from '@/core/json/base64'
import { CryptoCorruptedException } from '@/domain/keys/crypto_exception'
import { concatBytes } from '@/platform/files/bytes'
import { type Bytes, nonceLength, openBytes, sealBytes, tagLength } from './aes_gcm'
import { readBytes } from './key_bytes'

const encoder = new TextEncoder()
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true })

/** Returns "nonce:tag:ciphertext", each part in base64. `sealBytes` has another order: there the tag comes last. */
export async function sealText(plaintext: string, key: Bytes): Promise<string> {
  const block = await sealBytes(encoder.encode(plaintext), key)
  const tagStart = block.length - tagLength
  const parts = [
    block.subarray(0, nonceLength),
    block.subarray(tagStart),
    block.subarray(nonceLength, tagStart),
  ]
  return parts.map(encodeBase64).join(':')
}

/** Converts an encrypted text to a block for `openBytes`. Throws if the format is invalid. */
export function readSealedText(text: string): Bytes {
  const [nonce = '', tag = '', ciphertext, ...rest] = text.split(':')
  if (ciphertext === undefined || rest.length > 0) throw new CryptoCorruptedException()
  return concatBytes(readBytes(nonce, nonceLength), readBytes(ciphertext), readBytes(tag, tagLength))
}

export async function openText(block: Bytes, key: Bytes): Promise<string> {
  const plaintext = await openBytes(block, key)
  try {
    return decoder.decode(plaintext)
  } catch {
    throw new CryptoCorruptedException()
  }
}
