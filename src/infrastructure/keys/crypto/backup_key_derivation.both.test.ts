import { expect, it } from 'vitest'
import { bytesToHex } from '@/platform/files/bytes'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { argon2idJob } from './argon2id_job'
import type { BackupKdfSpec } from './backup_kdf_spec'
import { BackupKeyDerivation } from './backup_key_derivation'

const worker = 'Worker' in globalThis ? undefined : new JobWorker(() => inlineWorker([argon2idJob]))
const derivation = new BackupKeyDerivation(worker)

it.each<[kdf: BackupKdfSpec, salt: string, key: string]>([
  [
    { algorithm: 'pbkdf2-sha256', iterations: 4096 },
    'salt',
    'c5e478d59288c841aa530db6845c4c8d962893a001ce4e11a4963873aa98134a',
  ],
  [
    { algorithm: 'argon2id', memory: 65_536, iterations: 2, parallelism: 1 },
    'somesalt',
    '09316115d5cf24ed5a15a31a3ba326e5cf32edc24702987c02b6566f61913cf7',
  ],
  [
    { algorithm: 'argon2id', memory: 256, iterations: 2, parallelism: 2 },
    'somesalt',
    '6d093c501fd5999645e0ea3bf620d7b8be7fd2db59c20d9fff9539da2bf57037',
  ],
])('derives the keys of published test vectors: %o', async (kdf, salt, key) => {
  const derived = await derivation.deriveKey('password', new TextEncoder().encode(salt), kdf)
  expect(bytesToHex(derived)).toBe(key)
})

it('fails if the device lacks the memory, and still works afterwards', async () => {
  const derive = (memory: number) =>
    derivation.deriveKey('password', new Uint8Array(16), {
      algorithm: 'argon2id',
      memory,
      iterations: 1,
      parallelism: 1,
    })
  await expect(derive(4_000_000)).rejects.toThrow(RangeError)
  expect(await derive(64)).toHaveLength(32)
})
