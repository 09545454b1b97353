import type { E2eKeyPair } from './e2e_key_pair'
import type { IdentityPrivateKey } from './identity_private_key'

/**
 * Creates keys, encrypts texts with them, and makes backups of private keys. Keys and secrets are 32 bytes in base64.
 * Throws a `CryptoKeyMismatchException` or a `CryptoCorruptedException` for what cannot be decrypted.
 */
export abstract class CryptoService {
  /** Returns a new key pair with version 1. */
  abstract generateKeyPair(): Promise<E2eKeyPair>
  abstract derivePublicKey(privateKey: string): Promise<string>
  /** Returns the same secret for both users: each passes their own private key and the other's public key. */
  abstract computeSharedSecret(myPrivateKey: string, peerPublicKey: string): Promise<string>

  abstract generateSymmetricKey(): string
  /** Returns a different result each time, even for the same text and key. */
  abstract encryptMessage(plaintext: string, key: string): Promise<string>

  abstract encryptPrivateKeyForBackup(privateKey: string, password: string): Promise<IdentityPrivateKey>
  abstract decryptPrivateKeyFromBackup(backup: IdentityPrivateKey, password: string): Promise<string>
  /** Whether the backup can be read, but its key derivation has other settings than that of a new backup. */
  abstract backupNeedsKdfUpgrade(backup: IdentityPrivateKey): boolean
}
