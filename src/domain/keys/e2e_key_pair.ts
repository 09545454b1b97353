/**
 * An account's identity: an X25519 key pair in base64. The service gives each new pair of the account a higher version.
 */
export interface E2eKeyPair {
  readonly publicKey: string
  readonly privateKey: string
  readonly version: number
}
