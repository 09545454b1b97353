import { FormatException } from '@/core/exceptions/format_exception'
import { decodeBase64 } from '@/core/json/base64'
import { CryptoCorruptedException } from '@/domain/keys/crypto_exception'

/** Decodes a base64 text. Throws if the text is invalid, or does not contain `length` bytes. */
export function readBytes(text: string, length?: number): Uint8Array<ArrayBuffer> {
  const bytes = decode(text)
  if (length !== undefined && bytes.length !== length) throw new CryptoCorruptedException()
  return bytes
}

/** Reads a private or public key, a shared secret or a symmetric key. */
export const readKey = (text: string) => readBytes(text, 32)

function decode(text: string): Uint8Array<ArrayBuffer> {
  try {
    return decodeBase64(text)
  } catch (error) {
    throw error instanceof FormatException ? new CryptoCorruptedException() : error
  }
}
