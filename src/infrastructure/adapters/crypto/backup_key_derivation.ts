import type { Bytes } from './aes_gcm'
import type { BackupKdfSpec } from './backup_kdf_spec'

export interface Argon2idRequest {
  readonly password: Bytes
  readonly salt: Bytes
  readonly memory: number
  readonly iterations: number
  readonly parallelism: number
}

/** Makes the 32 bytes that open a backup from its password: on purpose a matter of seconds. */
export class BackupKeyDerivation {
  constructor(private readonly argon2id: (request: Argon2idRequest) => Promise<Uint8Array>) {}

  async deriveKey(password: string, salt: Bytes, kdf: BackupKdfSpec): Promise<Bytes> {
    const secret = new TextEncoder().encode(password)
    if (kdf.algorithm === 'argon2id') {
      return new Uint8Array(await this.argon2id({ password: secret, salt, ...kdf }))
    }
    const key = await crypto.subtle.importKey('raw', secret, 'PBKDF2', false, ['deriveBits'])
    const parameters = { name: 'PBKDF2', hash: 'SHA-256', salt, iterations: kdf.iterations }
    return new Uint8Array(await crypto.subtle.deriveBits(parameters, key, 256))
  }
}
