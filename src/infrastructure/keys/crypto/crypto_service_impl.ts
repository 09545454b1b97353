import { encodeBase64 } from '@/core/helpers/base64'
import { CryptoException } from '@/domain/keys/crypto_exception'
import { CryptoService } from '@/domain/keys/crypto_service'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import { formatBackup, readBackup } from './backup_blob'
import { currentKdf, isCurrentKdf } from './backup_kdf_spec'
import type { BackupKeyDerivation } from './backup_key_derivation'
import { readBytes, readKey } from './key_bytes'
import { openText, sealText } from './sealed_text'

/** Prepares large tables as soon as it is loaded, which no start should wait for. */
const loadCurve = async () => (await import('@noble/curves/ed25519.js')).x25519

export class CryptoServiceImpl extends CryptoService {
  constructor(private readonly backupKeys: BackupKeyDerivation) {
    super()
  }

  async generateKeyPair(): Promise<E2eKeyPair> {
    const { secretKey, publicKey } = (await loadCurve()).keygen()
    return { publicKey: encodeBase64(publicKey), privateKey: encodeBase64(secretKey), version: 1 }
  }

  async derivePublicKey(privateKey: string): Promise<string> {
    const curve = await loadCurve()
    return encodeBase64(curve.getPublicKey(readKey(privateKey)))
  }

  async computeSharedSecret(myPrivateKey: string, peerPublicKey: string): Promise<string> {
    const curve = await loadCurve()
    return encodeBase64(curve.getSharedSecret(readKey(myPrivateKey), readKey(peerPublicKey)))
  }

  generateSymmetricKey(): string {
    return encodeBase64(crypto.getRandomValues(new Uint8Array(32)))
  }

  async encryptMessage(plaintext: string, key: string): Promise<string> {
    return sealText(plaintext, readKey(key))
  }

  async encryptPrivateKeyForBackup(privateKey: string, password: string): Promise<IdentityPrivateKey> {
    const salt = crypto.getRandomValues(new Uint8Array(16))
    const key = await this.backupKeys.deriveKey(password, salt, currentKdf)
    return { encryptedPrivateKey: formatBackup(await sealText(privateKey, key)), salt: encodeBase64(salt) }
  }

  async decryptPrivateKeyFromBackup(backup: IdentityPrivateKey, password: string): Promise<string> {
    const { kdf, sealed } = readBackup(backup.encryptedPrivateKey)
    return openText(sealed, await this.backupKeys.deriveKey(password, readBytes(backup.salt), kdf))
  }

  backupNeedsKdfUpgrade({ encryptedPrivateKey }: IdentityPrivateKey): boolean {
    try {
      return !isCurrentKdf(readBackup(encryptedPrivateKey).kdf)
    } catch (error) {
      if (error instanceof CryptoException) return false
      throw error
    }
  }
}
