import { JobWorker } from '@/platform/workers/job_worker'
import type { Bytes } from './aes_gcm'
import { argon2idJob } from './argon2id_job'
import type { BackupKdfSpec } from './backup_kdf_spec'

/**
 * Derives the 32-byte key of a backup from its password. This is slow and takes much memory on purpose, against
 * guessing.
 */
export class BackupKeyDerivation {
  /** The worker does nothing else: other jobs do not have to wait for it, and its memory is freed when it ends. */
  constructor(private readonly worker = new JobWorker(startWorker)) {}

  async deriveKey(password: string, salt: Bytes, kdf: BackupKdfSpec): Promise<Bytes> {
    const secret = new TextEncoder().encode(password)
    if (kdf.algorithm === 'argon2id') {
      const { memory, iterations, parallelism } = kdf
      const message = { password: secret, salt, memory, iterations, parallelism }
      return new Uint8Array(await this.worker.run(argon2idJob, message))
    }
    const key = await crypto.subtle.importKey('raw', secret, 'PBKDF2', false, ['deriveBits'])
    const parameters = { name: 'PBKDF2', hash: 'SHA-256', salt, iterations: kdf.iterations }
    return new Uint8Array(await crypto.subtle.deriveBits(parameters, key, 256))
  }
}

function startWorker(): Worker {
  return new Worker(new URL('./key_derivation_worker.ts', import.meta.url), {
    type: 'module',
    name: 'key_derivation',
  })
}
