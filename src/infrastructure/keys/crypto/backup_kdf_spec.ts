import { CryptoCorruptedException } from '@/domain/keys/crypto_exception'
import { equalValues } from '@/platform/state_holders/equal_values'

/** How the key of a backup is derived from its password. The memory is in KiB. */
export type BackupKdfSpec =
  | {
      readonly algorithm: 'argon2id'
      readonly memory: number
      readonly iterations: number
      readonly parallelism: number
    }
  | { readonly algorithm: 'pbkdf2-sha256'; readonly iterations: number }

export const currentKdf = { algorithm: 'argon2id', memory: 19456, iterations: 2, parallelism: 1 } as const
export const legacyKdf: BackupKdfSpec = { algorithm: 'pbkdf2-sha256', iterations: 100_000 }

export const isCurrentKdf = (kdf: BackupKdfSpec) => equalValues(kdf, currentKdf)

/** Reads "argon2id" with "m=19456,t=2,p=1". Refuses values that would demand too much of the device. */
export function readKdf(algorithm: string, parameters: string): BackupKdfSpec {
  const values = new Map(parameters.split(',').map(readParameter))
  const within = (name: string, lowest: number, highest: number) => {
    const value = values.get(name)
    if (value === undefined || value < lowest || value > highest) throw new CryptoCorruptedException()
    return value
  }
  switch (algorithm) {
    case 'argon2id': {
      const parallelism = within('p', 1, 16)
      return {
        algorithm,
        memory: within('m', 8 * parallelism, 262_144),
        iterations: within('t', 1, 16),
        parallelism,
      }
    }
    case 'pbkdf2-sha256':
      return { algorithm, iterations: within('t', 1, 10_000_000) }
    default:
      throw new CryptoCorruptedException()
  }
}

function readParameter(text: string): [name: string, value: number] {
  const [, name, value] = /^([^=]*)=(\d+)$/.exec(text) ?? []
  if (name === undefined || value === undefined) throw new CryptoCorruptedException()
  return [name, Number(value)]
}
