import {
  createCipheriv,
  createDecipheriv,
  createPrivateKey,
  createPublicKey,
  diffieHellman,
  generateKeyPairSync,
  randomBytes,
} from 'node:crypto'

// A second implementation of message encryption, which uses nothing but Node. What it can decrypt, every client can.

/** 32 bytes each, in Base64. */
export interface KeyPair {
  publicKey: string
  privateKey: string
}

// Node expects keys in DER format: these bytes, followed by the 32 bytes of the key.
const privatePrefix = Buffer.from('302e020100300506032b656e04220420', 'hex')
const publicPrefix = Buffer.from('302a300506032b656e032100', 'hex')

export function generateKeyPair(): KeyPair {
  const { publicKey, privateKey } = generateKeyPairSync('x25519')
  return {
    publicKey: publicKey
      .export({ type: 'spki', format: 'der' })
      .subarray(publicPrefix.length)
      .toString('base64'),
    privateKey: privateKey
      .export({ type: 'pkcs8', format: 'der' })
      .subarray(privatePrefix.length)
      .toString('base64'),
  }
}

/** Returns the secret that only the owners of the two key pairs can compute. */
export function sharedSecret(privateKey: string, publicKey: string): Buffer {
  const key = (prefix: Buffer, raw: string) => Buffer.concat([prefix, Buffer.from(raw, 'base64')])
  return diffieHellman({
    privateKey: createPrivateKey({ key: key(privatePrefix, privateKey), format: 'der', type: 'pkcs8' }),
    publicKey: createPublicKey({ key: key(publicPrefix, publicKey), format: 'der', type: 'spki' }),
  })
}

/** Encrypts a body with a new key, and that key with the secret. */
export function sealBody(secret: Buffer, body: string): { content: string; encryptedMessageKey: string } {
  const key = randomBytes(32)
  return { content: seal(key, body), encryptedMessageKey: seal(secret, key.toString('base64')) }
}

/** Throws when the secret is not the right one or anything was altered. */
export function openBody(secret: Buffer, sealed: { content: string; encryptedMessageKey: string }): string {
  return open(Buffer.from(open(secret, sealed.encryptedMessageKey), 'base64'), sealed.content)
}

function seal(key: Buffer, text: string): string {
  const nonce = randomBytes(12)
  const cipher = createCipheriv('aes-256-gcm', key, nonce)
  const ciphertext = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return [nonce, cipher.getAuthTag(), ciphertext].map((part) => part.toString('base64')).join(':')
}

function open(key: Buffer, sealed: string): string {
  const [nonce, tag, ciphertext] = sealed.split(':').map((part) => Buffer.from(part, 'base64'))
  if (!nonce || !tag || !ciphertext) throw new Error('a sealed text has three parts')
  const decipher = createDecipheriv('aes-256-gcm', key, nonce, { authTagLength: 16 })
  decipher.setAuthTag(tag)
  return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(
    Buffer.concat([decipher.update(ciphertext), decipher.final()]),
  )
}
