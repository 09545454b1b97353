/** The backup of a private key, encrypted with the user's backup password. Both texts are needed to decrypt it. */
export interface IdentityPrivateKey {
  readonly encryptedPrivateKey: string
  readonly salt: string
}
