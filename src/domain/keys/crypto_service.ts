import type { E2eKeyPair } from './e2e_key_pair'
import type { IdentityPrivateKey } from './identity_private_key'

/**
 * Makes keys, backs them up and seals texts with them. Keys and secrets are 32 bytes in base64. What cannot be opened
 * is a `CryptoKeyMismatchException` or a `CryptoCorruptedException`.
 */
export abstract class CryptoService {
  /** A new identity, with version 1. */
  abstract generateKeyPair(): Promise<E2eKeyPair>
  abstract derivePublicKey(privateKey: string): Promise<string>
  /** The same for both users: each gives the own private key and the other's public one. */
  abstract computeSharedSecret(myPrivateKey: string, peerPublicKey: string): Promise<string>

  abstract generateSymmetricKey(): string
  /** Texts are sealed into a text, differently each time. */
  abstract encryptMessage(plaintext: string, key: string): Promise<string>

  abstract encryptPrivateKeyForBackup(privateKey: string, password: string): Promise<IdentityPrivateKey>
  abstract decryptPrivateKeyFromBackup(backup: IdentityPrivateKey, password: string): Promise<string>
  /** Whether the backup opens but guards the key less well than a new one would. */
  abstract backupNeedsKdfUpgrade(backup: IdentityPrivateKey): boolean
}
