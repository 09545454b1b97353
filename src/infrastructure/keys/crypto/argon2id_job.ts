import { defineJob } from '@/platform/workers/job'

interface Argon2idMessage {
  readonly password: Uint8Array
  readonly salt: Uint8Array
  /** In KiB. The job fails if the device does not have that much memory. */
  readonly memory: number
  readonly iterations: number
  readonly parallelism: number
}

export const argon2idJob = defineJob('argon2id', async (message: Argon2idMessage) => {
  // Imported here, so that only the worker loads this code. The page only refers to the job.
  const { argon2id } = await import('./argon2id')
  const { memory: memorySize, ...rest } = message
  return argon2id({ ...rest, memorySize, hashLength: 32, outputType: 'binary' })
})
