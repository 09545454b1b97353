/** An account's identity: an X25519 key pair in base64. Each new pair has a higher version than all before it. */
export interface E2eKeyPair {
  readonly publicKey: string
  readonly privateKey: string
  readonly version: number
}
