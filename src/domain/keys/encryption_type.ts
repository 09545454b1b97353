const encryptionTypes = ['none', 'aes256', 'e2ee'] as const

/** How a message's content is encrypted. Only `e2ee` is opened on the device; the others are shown as they are. */
export type EncryptionType = (typeof encryptionTypes)[number]

/** Null for a name that is unknown. */
export function readEncryptionType(name: string): EncryptionType | null {
  const lowerCase = name.trim().toLowerCase()
  return encryptionTypes.find((type) => type === lowerCase) ?? null
}
