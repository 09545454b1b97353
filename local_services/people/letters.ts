import { FieldError } from '../frame/fields.ts'
import type { State } from '../frame/state.ts'
import { createIdentity, keyVersionOf, publicKeyOf } from '../services/identities.ts'
import { generateKeyPair, type KeyPair, openBody, sealBody, sharedSecret } from './sealed_texts.ts'

/** The body of a message. It is sent as JSON text. */
interface Body {
  content: string
  encryptionType: 'none' | 'aes256' | 'e2ee'
  ttlSeconds?: number
  encryptedMessageKey?: string
  senderKeyVersion?: number
  targetKeyVersion?: number
}

/** A resident (a simulated person who lives in the local services), and the user with whom the resident chats. */
interface Pair {
  residentId: string
  peerId: string
}

/** Encrypts and decrypts the messages of residents, whose key pairs it keeps. */
export class Letters {
  private readonly keys: Map<string, KeyPair>
  private readonly secrets = new Map<string, Buffer>()

  constructor(
    private readonly state: State,
    private readonly now: () => number,
  ) {
    this.keys = state.table('resident_keys')
  }

  /** Creates a key pair for a resident who has none, and registers the public key, as clients do. */
  register(residentId: string) {
    if (this.keys.has(residentId)) return
    const pair = generateKeyPair()
    this.keys.set(residentId, pair)
    createIdentity(this.state, residentId, pair.publicKey, this.now())
  }

  /** Returns the body of a message, encrypted for the newest key of the peer. */
  write({ residentId, peerId }: Pair, content: string, ttlSeconds?: number): string {
    const targetKeyVersion = keyVersionOf(this.state, peerId)
    if (targetKeyVersion === null) throw new FieldError(`${peerId} has no key yet: no client has signed in`)
    const versions = { senderKeyVersion: 1, targetKeyVersion }
    return this.seal({ residentId, peerId }, { content, encryptionType: 'e2ee', ttlSeconds, ...versions })
  }

  /** Returns the body of an answer to the message `value`, encrypted only if that message is. */
  answer(pair: Pair, value: string, content: string): string {
    const { encryptionType }: Body = JSON.parse(value)
    return encryptionType === 'e2ee' ? this.write(pair, content) : JSON.stringify({ content, encryptionType })
  }

  /** Returns the body of a message with another text, for the same versions of the keys. */
  rewrite(pair: Pair, value: string, content: string): string {
    return this.seal(pair, { ...JSON.parse(value), content })
  }

  /** Returns the text of a message. Throws if it cannot be decrypted: no other client could do so, either. */
  read({ residentId, peerId }: Pair, senderId: string, value: string): string {
    const body: Body = JSON.parse(value)
    if (body.encryptionType !== 'e2ee') return body.content
    const { content, encryptedMessageKey = '', senderKeyVersion, targetKeyVersion } = body
    const isOwn = senderId === residentId
    const [own, peers] = isOwn ? [senderKeyVersion, targetKeyVersion] : [targetKeyVersion, senderKeyVersion]
    if (own !== 1) throw new Error(`sealed for key version ${own}, which ${residentId} never had`)
    return openBody(this.secret({ residentId, peerId }, peers), { content, encryptedMessageKey })
  }

  private seal(pair: Pair, body: Body): string {
    if (body.encryptionType !== 'e2ee') return JSON.stringify(body)
    return JSON.stringify({ ...body, ...sealBody(this.secret(pair, body.targetKeyVersion), body.content) })
  }

  private secret({ residentId, peerId }: Pair, peerKeyVersion = 0): Buffer {
    const name = `${residentId}/${peerId}/${peerKeyVersion}`
    const known = this.secrets.get(name)
    if (known) return known
    const own = this.keys.get(residentId)
    const peers = publicKeyOf(this.state, peerId, peerKeyVersion)
    if (!own || !peers) throw new Error(`no key of version ${peerKeyVersion} is registered for ${peerId}`)
    const secret = sharedSecret(own.privateKey, peers)
    this.secrets.set(name, secret)
    return secret
  }
}
