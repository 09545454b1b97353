import { argon2id } from 'hash-wasm'
import type { Argon2idRequest } from './backup_key_derivation'

/** Takes the memory that the request asks for; an error tells when the device has not got it. */
export function deriveArgon2id({ password, salt, memory, iterations, parallelism }: Argon2idRequest) {
  return argon2id({
    password,
    salt,
    memorySize: memory,
    iterations,
    parallelism,
    hashLength: 32,
    outputType: 'binary',
  })
}
