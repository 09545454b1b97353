import { concatBytes, hexToBytes } from '@/platform/files/bytes'

/** In front of a private key, so that the browser reads it. */
const privateKeyHead = hexToBytes('302e020100300506032b656e04220420')

/** What a private key and this give together is its public key. */
const basePoint = new Uint8Array(32)
basePoint[0] = 9

export const publicKeyOf = (privateKey: Uint8Array) => sharedSecret(privateKey, basePoint)

/** Throws for a public key that would give everybody the same secret. */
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
  // Older browsers do without their own, which is a hundred times faster. This one prepares large tables when it loads.
  const { x25519 } = await import('@noble/curves/ed25519.js')
  return x25519.getSharedSecret(privateKey, publicKey)
}
