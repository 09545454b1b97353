import { concatBytes, hexToBytes } from '@/platform/files/bytes'

/** The PKCS #8 header that browsers require in front of a private key. */
const privateKeyHead = hexToBytes('302e020100300506032b656e04220420')

/** The base point of the curve. The "shared secret" of a private key and this point is the public key. */
const basePoint = new Uint8Array(32)
basePoint[0] = 9

export const publicKeyOf = (privateKey: Uint8Array) => sharedSecret(privateKey, basePoint)

/** Throws for a public key that would result in the same secret for everybody. */
export async function sharedSecret(privateKey: Uint8Array, publicKey: Uint8Array): Promise<Uint8Array> {
  const mine = concatBytes(privateKeyHead, privateKey)
  try {
    const [own, other] = await Promise.all([
      crypto.subtle.importKey('pkcs8', mine, 'X25519', false, ['deriveBits']),
      crypto.subtle.importKey('raw', new Uint8Array(publicKey), 'X25519', false, []),
    ])
    return new Uint8Array(await crypto.subtle.deriveBits({ name: 'X25519', public: other }, own, 256))
  } catch (error) {
    if (!(error instanceof DOMException && error.name === 'NotSupportedError')) throw error
  }
  // For older browsers without X25519. The library is much slower, and prepares large tables when it is loaded.
  const { x25519 } = await import('@noble/curves/ed25519.js')
  return x25519.getSharedSecret(privateKey, publicKey)
}
