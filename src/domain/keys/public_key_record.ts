/** One of a user's public keys, in base64. */
export interface PublicKeyRecord {
  readonly publicKey: string
  readonly version: number
}
