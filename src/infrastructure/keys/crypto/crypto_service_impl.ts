import { encodeBase64 } from '@/core/json/base64'
import { CryptoException } from '@/domain/keys/crypto_exception'
import { CryptoService } from '@/domain/keys/crypto_service'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import { formatBackup, readBackup } from './backup_blob'
import { currentKdf, isCurrentKdf } from './backup_kdf_spec'
import type { BackupKeyDerivation } from './backup_key_derivation'
import { readBytes, readKey } from './key_bytes'
import { openText, sealText } from './sealed_text'
import { publicKeyOf, sharedSecret } from './x25519'

const randomKey = () => encodeBase64(crypto.getRandomValues(new Uint8Array(32)))

export class CryptoServiceImpl extends CryptoService {
  constructor(private readonly backupKeys: BackupKeyDerivation) {
    super()
  }

  async generateKeyPair(): Promise<E2eKeyPair> {
    const privateKey = randomKey()
    return { publicKey: await this.derivePublicKey(privateKey), privateKey, version: 1 }
  }

  async derivePublicKey(privateKey: string): Promise<string> {
    return encodeBase64(await publicKeyOf(readKey(privateKey)))
  }

  async computeSharedSecret(myPrivateKey: string, peerPublicKey: string): Promise<string> {
    return encodeBase64(await sharedSecret(readKey(myPrivateKey), readKey(peerPublicKey)))
  }

  generateSymmetricKey(): string {
    return randomKey()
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
