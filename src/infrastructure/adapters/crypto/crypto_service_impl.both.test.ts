import { hexToBytes } from '@noble/curves/utils.js'
import { describe, expect, it } from 'vitest'
import { encodeBase64 } from '@/core/helpers/base64'
import {
  CryptoCorruptedException,
  type CryptoException,
  CryptoKeyMismatchException,
} from '@/domain/ports/crypto_exception'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { argon2idJob } from './argon2id_job'
import { BackupKeyDerivation } from './backup_key_derivation'
import { CryptoServiceImpl } from './crypto_service_impl'

const isBrowser = 'Worker' in globalThis
const worker = isBrowser ? undefined : new JobWorker(() => inlineWorker([argon2idJob]))
const crypto = new CryptoServiceImpl(new BackupKeyDerivation(worker))
const base64 = (hex: string) => encodeBase64(hexToBytes(hex))
const key = base64('00'.repeat(32))
const otherKey = base64('01'.repeat(32))

describe('identity keys', () => {
  // The example of RFC 7748.
  const bob = {
    private: base64('5dab087e624a8a4b79e17f8b83800ee66f3bb1292618b6fd1c2f8b27ff88e0eb'),
    public: base64('de9edb7d7b7dc1b4d35b61c2ece435373f8343c85b78674dadfc7e146f882b4f'),
  }
  const alicePublic = base64('8520f0098930a754748b7ddcb43ef75a0dbf3a0d26381af4eba4a98eaa9b4e6a')
  const secret = base64('4a5d9d5ba4ce2de1728e3bf480350f25e07e21c947d19e3376f09b3c1e161742')

  it('follow the standard', async () => {
    expect(await crypto.derivePublicKey(bob.private)).toBe(bob.public)
    expect(await crypto.computeSharedSecret(bob.private, alicePublic)).toBe(secret)
  })

  it('give both users one secret', async () => {
    const alice = await crypto.generateKeyPair()
    expect(await crypto.computeSharedSecret(alice.privateKey, bob.public)).toBe(
      await crypto.computeSharedSecret(bob.private, alice.publicKey),
    )
  })

  it('are made whole and never twice', async () => {
    const [one, two] = await Promise.all([crypto.generateKeyPair(), crypto.generateKeyPair()])
    expect(one).toEqual({
      publicKey: await crypto.derivePublicKey(one.privateKey),
      privateKey: expect.stringMatching(/^.{44}$/),
      version: 1,
    })
    expect(two.privateKey).not.toBe(one.privateKey)
  })

  it.each([
    ['a short private key', base64('77'.repeat(31)), bob.public],
    ['a long public key', bob.private, base64('de'.repeat(33))],
    ['a key that is not base64', bob.private, 'not a key'],
  ])('refuse %s', async (_, mine, theirs) => {
    await expect(crypto.computeSharedSecret(mine, theirs)).rejects.toThrow(CryptoCorruptedException)
  })

  it('refuse a public key that would give everybody the same secret', async () => {
    await expect(crypto.computeSharedSecret(bob.private, key)).rejects.toThrow()
  })
})

describe('sealed texts', () => {
  // The standard example with a key, a nonce and a plaintext of zeros.
  const zeros = { nonce: 'A'.repeat(16), tag: base64('d0d1c8a799996bf0265b98b5d48ab919') }
  const ciphertext = base64('cea7403d4d606b6e074ec5d3baf39d18')

  it('open the standard’s example', async () => {
    expect(await crypto.decryptMessage([zeros.nonce, zeros.tag, ciphertext].join(':'), key)).toBe(
      '\0'.repeat(16),
    )
  })

  it.each(['', 'سلام 👋', '\uFEFFbegins with a mark'])('give the text back: %j', async (text) => {
    const sealed = await crypto.encryptMessage(text, key)
    expect(await crypto.decryptMessage(sealed, key)).toBe(text)
    expect(await crypto.encryptMessage(text, key)).not.toBe(sealed)
  })

  it('tell a wrong key and altered data from what is no sealed text', async () => {
    const sealed = await crypto.encryptMessage('text', key)
    const [nonce = '', tag = '', content = ''] = sealed.split(':')
    const notUtf8 = await crypto.encryptBytes(Uint8Array.of(0xc3, 0x28), key)
    const asText = [notUtf8.slice(0, 12), notUtf8.slice(-16), notUtf8.slice(12, -16)]
      .map(encodeBase64)
      .join(':')
    const cases: [text: string, key: string, error: new () => CryptoException][] = [
      [sealed, otherKey, CryptoKeyMismatchException],
      [[nonce, zeros.tag, content].join(':'), key, CryptoKeyMismatchException],
      [[nonce, tag, encodeBase64(Uint8Array.of(1, 2, 3, 4))].join(':'), key, CryptoKeyMismatchException],
      ['', key, CryptoCorruptedException],
      [`${nonce}:${tag}`, key, CryptoCorruptedException],
      [`${sealed}:`, key, CryptoCorruptedException],
      [`${nonce}: ${tag}:${content}`, key, CryptoCorruptedException],
      [[tag, nonce, content].join(':'), key, CryptoCorruptedException],
      [asText, key, CryptoCorruptedException],
      [sealed, encodeBase64(new Uint8Array(16)), CryptoCorruptedException],
    ]
    for (const [text, used, error] of cases) {
      await expect(crypto.decryptMessage(text, used), text).rejects.toThrow(error)
    }
  })
})

describe('sealed bytes', () => {
  const bytes = new Uint8Array(1000).fill(7)
  const header = Uint8Array.of(1, 2, 3)

  it('are the nonce, the ciphertext and the tag', async () => {
    const sealed = hexToBytes(
      `${'00'.repeat(12)}cea7403d4d606b6e074ec5d3baf39d18d0d1c8a799996bf0265b98b5d48ab919`,
    )
    expect(await crypto.decryptBytes(sealed, key)).toEqual(new Uint8Array(16))
  })

  it('open only with the same additional data', async () => {
    const sealed = await crypto.encryptBytes(bytes, key, header)
    expect(sealed).toHaveLength(1028)
    expect(await crypto.decryptBytes(sealed, key, header)).toEqual(bytes)
    await expect(crypto.decryptBytes(sealed, key)).rejects.toThrow(CryptoKeyMismatchException)
  })

  it('are 28 bytes at least', async () => {
    const empty = await crypto.encryptBytes(new Uint8Array(), key)
    expect(await crypto.decryptBytes(empty, key)).toHaveLength(0)
    await expect(crypto.decryptBytes(empty.slice(1), key)).rejects.toThrow(CryptoCorruptedException)
  })
})

describe('key backups', () => {
  const privateKey = 'dwdtCnMYpX08FsFyUbJmRd9ML5LrwJkqwXf7pR25LCo='
  const password = 'رمز عبور ۱۲۳'
  const salt = 'AAECAwQFBgcICQoLDA0ODw=='

  // Stored by earlier versions, and made here with other tools: they must open for ever.
  it.each([
    [
      'the first format',
      true,
      'yv66vvrO263eyviI:0wGS8I8N7kcYj6qBr4iYbQ==:suN6bIrFpy86Oba6qQfSXSoJPIa/2i5svThlGQK/JcVd5VjiQxSzi8dlptI=',
    ],
    [
      'PBKDF2',
      true,
      'v2$pbkdf2-sha256$t=1000$yv66vvrO263eyviI:P6oJGgxf6nP9zHFqSWwO9Q==:tm52vGc4GVKVdmfqi27CAORzRzx/0UhKXmE+1IInnU9NlLrsffmVJcVFB6E=',
    ],
    [
      'Argon2id',
      false,
      'v2$argon2id$m=19456,t=2,p=1$yv66vvrO263eyviI:i1rl6PRxgDneANpzbW+7Sw==:+crFjAhrNhe91qhjcgkQJJyfpE5Dr63ljOAAivuFeQxjkXrcrbDtuVtdJVo=',
    ],
    [
      'Argon2id with other settings',
      true,
      'v2$argon2id$m=64,t=3,p=4,x=5$yv66vvrO263eyviI:SF2aFlJ1Aig6gCEmCCaNXA==:PhQVMEMl99myPfP3OOWjmjpsbDzW2yfktgTYXffOPq/QdPkd7zrJSolTTIg=',
    ],
  ])('open when made with %s', async (_, isStale, encryptedPrivateKey) => {
    const backup = { encryptedPrivateKey, salt }
    expect(await crypto.decryptPrivateKeyFromBackup(backup, password)).toBe(privateKey)
    expect(crypto.backupNeedsKdfUpgrade(backup)).toBe(isStale)
  })

  it('are made in the current format and open with their password and salt alone', async () => {
    const backup = await crypto.encryptPrivateKeyForBackup(privateKey, password)
    expect(backup.encryptedPrivateKey).toMatch(/^v2\$argon2id\$m=19456,t=2,p=1\$.{16}:.{24}:.{60}$/)
    expect(crypto.backupNeedsKdfUpgrade(backup)).toBe(false)
    expect(await crypto.decryptPrivateKeyFromBackup(backup, password)).toBe(privateKey)
    await expect(crypto.decryptPrivateKeyFromBackup(backup, 'wrong')).rejects.toThrow(
      CryptoKeyMismatchException,
    )
    await expect(crypto.decryptPrivateKeyFromBackup({ ...backup, salt }, password)).rejects.toThrow(
      CryptoKeyMismatchException,
    )
  })

  const sealed = `${'A'.repeat(16)}:${'A'.repeat(22)}==:AAAA`
  it.each([
    `v2$argon2id$${sealed}`,
    `v2$argon2id$m=64,t=1,p=1$${sealed}$`,
    `v3$argon2id$m=64,t=1,p=1$${sealed}`,
    `v2$scrypt$m=64,t=1,p=1$${sealed}`,
    `v2$argon2id$$${sealed}`,
    `v2$argon2id$m=262145,t=1,p=1$${sealed}`,
    `v2$argon2id$m=64,t=17,p=1$${sealed}`,
    `v2$argon2id$m=64,t=2.5,p=1$${sealed}`,
    `v2$argon2id$m=64,t=1,p=0$${sealed}`,
    `v2$argon2id$m=262144,t=1,p=17$${sealed}`,
    `v2$argon2id$m=15,t=1,p=2$${sealed}`,
    `v2$argon2id$m=64,t=1$${sealed}`,
    `v2$pbkdf2-sha256$t=10000001$${sealed}`,
    `${sealed}:AAAA`,
  ])('count as corrupted, not as stale: %s', async (encryptedPrivateKey) => {
    const backup = { encryptedPrivateKey, salt }
    await expect(crypto.decryptPrivateKeyFromBackup(backup, password)).rejects.toThrow(
      CryptoCorruptedException,
    )
    expect(crypto.backupNeedsKdfUpgrade(backup)).toBe(false)
  })
})
