const encryptionTypes = ['none', 'aes256', 'e2ee'] as const

/**
 * How a message's content or a file is encrypted. Only `e2ee` is decrypted on the device; everything else is shown as
 * it is.
 */
export type EncryptionType = (typeof encryptionTypes)[number]

/** Returns null for an unknown name. */
export function readEncryptionType(name: string): EncryptionType | null {
  const lowerCase = name.trim().toLowerCase()
  return encryptionTypes.find((type) => type === lowerCase) ?? null
}
