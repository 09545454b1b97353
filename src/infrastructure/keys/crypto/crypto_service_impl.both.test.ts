import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { encodeBase64 } from '@/core/json/base64'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import { hexToBytes } from '@/platform/files/bytes'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { argon2idJob } from './argon2id_job'
import { BackupKeyDerivation } from './backup_key_derivation'
import { CryptoServiceImpl } from './crypto_service_impl'

const isBrowser = 'Worker' in globalThis
const worker = isBrowser ? undefined : new JobWorker(() => inlineWorker([argon2idJob]))
const crypto = new CryptoServiceImpl(new BackupKeyDerivation(worker))
const base64 = (hex: string) => encodeBase64(hexToBytes(hex))

describe.each(['the browser’s own curve', 'a curve of ours'])('identity keys with %s', (curve) => {
  beforeEach(() => {
    if (curve === 'a curve of ours') {
      const refusal = new DOMException('Unknown algorithm', 'NotSupportedError')
      vi.spyOn(globalThis.crypto.subtle, 'importKey').mockRejectedValue(refusal)
    }
  })
  afterEach(() => vi.restoreAllMocks())

  // The test vector of RFC 7748.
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

  it('give both users the same secret', async () => {
    const alice = await crypto.generateKeyPair()
    expect(await crypto.computeSharedSecret(alice.privateKey, bob.public)).toBe(
      await crypto.computeSharedSecret(bob.private, alice.publicKey),
    )
  })

  it('are generated as matching pairs, and never the same twice', async () => {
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
    await expect(crypto.computeSharedSecret(bob.private, base64('00'.repeat(32)))).rejects.toThrow()
  })
})

describe('key backups', () => {
  const privateKey = 'dwdtCnMYpX08FsFyUbJmRd9ML5LrwJkqwXf7pR25LCo='
  const password = 'رمز عبور ۱۲۳'
  const salt = 'AAECAwQFBgcICQoLDA0ODw=='

  // All formats that were ever stored. These backups were created with other tools, and must always stay readable.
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
  ])('can be decrypted if they were created with %s', async (_, isStale, encryptedPrivateKey) => {
    const backup = { encryptedPrivateKey, salt }
    expect(await crypto.decryptPrivateKeyFromBackup(backup, password)).toBe(privateKey)
    expect(crypto.backupNeedsKdfUpgrade(backup)).toBe(isStale)
  })

  it('have the current format, and need their own password and salt to be decrypted', async () => {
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
  ])('count as corrupted, and not as outdated: %s', async (encryptedPrivateKey) => {
    const backup = { encryptedPrivateKey, salt }
    await expect(crypto.decryptPrivateKeyFromBackup(backup, password)).rejects.toThrow(
      CryptoCorruptedException,
    )
    expect(crypto.backupNeedsKdfUpgrade(backup)).toBe(false)
  })
})
