import { defineJob } from '@/platform/workers/job'

interface Argon2idMessage {
  readonly password: Uint8Array
  readonly salt: Uint8Array
  /** In KiB. An error tells when the device has not got as much. */
  readonly memory: number
  readonly iterations: number
  readonly parallelism: number
}

export const argon2idJob = defineJob('argon2id', async (message: Argon2idMessage) => {
  // Loaded here, so that the page, which only names the job, never loads it.
  const { argon2id } = await import('./argon2id')
  const { memory: memorySize, ...rest } = message
  return argon2id({ ...rest, memorySize, hashLength: 32, outputType: 'binary' })
})
