import { CryptoCorruptedException } from '@/domain/keys/crypto_exception'
import type { Bytes } from './aes_gcm'
import { type BackupKdfSpec, currentKdf, legacyKdf, readKdf } from './backup_kdf_spec'
import { readSealedText } from './sealed_text'

/** A parsed key backup: the encrypted private key, and how the key that decrypts it is derived from the password. */
export interface BackupBlob {
  readonly kdf: BackupKdfSpec
  readonly sealed: Bytes
}

/** Returns the text of a backup with the current settings: "v2$argon2id$m=19456,t=2,p=1$", then the encrypted text. */
export function formatBackup(sealedText: string): string {
  const { algorithm, memory, iterations, parallelism } = currentKdf
  return ['v2', algorithm, `m=${memory},t=${iterations},p=${parallelism}`, sealedText].join('$')
}

export function readBackup(text: string): BackupBlob {
  // The first backups consisted only of the encrypted text.
  if (!text.includes('$')) return { kdf: legacyKdf, sealed: readSealedText(text) }
  const [version, algorithm = '', parameters = '', sealedText = '', ...rest] = text.split('$')
  if (version !== 'v2' || rest.length > 0) throw new CryptoCorruptedException()
  return { kdf: readKdf(algorithm, parameters), sealed: readSealedText(sealedText) }
}
