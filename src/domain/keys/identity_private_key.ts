/** The backup of a private key, which only the user's backup password opens. Its two texts belong together. */
export interface IdentityPrivateKey {
  readonly encryptedPrivateKey: string
  readonly salt: string
}
