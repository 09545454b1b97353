import { expect, it } from 'vitest'
import { encodeBase64 } from '@/core/json/base64'
import {
  CryptoCorruptedException,
  type CryptoException,
  CryptoKeyMismatchException,
} from '@/domain/keys/crypto_exception'
import { hexToBytes } from '@/platform/files/bytes'
import { sealBytes } from './aes_gcm'
import { openText, readSealedText, sealText } from './sealed_text'

const key = new Uint8Array(32)
const otherKey = key.map(() => 1)
const base64 = (hex: string) => encodeBase64(hexToBytes(hex))
const open = async (text: string, used = key) => openText(readSealedText(text), used)

// The test vector of the standard with a key, a nonce and a plaintext of zeros.
const zeros = { nonce: 'A'.repeat(16), tag: base64('d0d1c8a799996bf0265b98b5d48ab919') }
const ciphertext = base64('cea7403d4d606b6e074ec5d3baf39d18')

it('decrypts the test vector of the standard', async () => {
  expect(await open([zeros.nonce, zeros.tag, ciphertext].join(':'))).toBe('\0'.repeat(16))
})

it.each(['', 'سلام 👋', '\uFEFFbegins with a mark'])('decrypts what it has encrypted: %j', async (text) => {
  const sealed = await sealText(text, key)
  expect(await open(sealed)).toBe(text)
  expect(await sealText(text, key)).not.toBe(sealed)
})

it('distinguishes a wrong key and altered data from a text with an invalid format', async () => {
  const sealed = await sealText('text', key)
  const [nonce = '', tag = '', content = ''] = sealed.split(':')
  const notUtf8 = await sealBytes(Uint8Array.of(0xc3, 0x28), key)
  const asText = [notUtf8.slice(0, 12), notUtf8.slice(-16), notUtf8.slice(12, -16)]
    .map(encodeBase64)
    .join(':')
  const cases: [text: string, key: typeof otherKey, error: new () => CryptoException][] = [
    [sealed, otherKey, CryptoKeyMismatchException],
    [[nonce, zeros.tag, content].join(':'), key, CryptoKeyMismatchException],
    [[nonce, tag, encodeBase64(Uint8Array.of(1, 2, 3, 4))].join(':'), key, CryptoKeyMismatchException],
    ['', key, CryptoCorruptedException],
    [`${nonce}:${tag}`, key, CryptoCorruptedException],
    [`${sealed}:`, key, CryptoCorruptedException],
    [`${nonce}: ${tag}:${content}`, key, CryptoCorruptedException],
    [[tag, nonce, content].join(':'), key, CryptoCorruptedException],
    [asText, key, CryptoCorruptedException],
  ]
  for (const [text, used, error] of cases) await expect(open(text, used), text).rejects.toThrow(error)
})
