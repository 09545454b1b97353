/*
 * Keeps the public keys of each user and an encrypted backup of the private key that belongs to
 * the newest one. Keys are only ever appended, so a version number goes on meaning the same key
 * after later changes. An identity has to be created once before its keys can be read, backed up
 * or changed. The backup is stored and returned in its encrypted form; nothing here decrypts it.
 */
import { digits, fields, matching, optional } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../frame/service.ts'
import type { State } from '../frame/state.ts'

/** A user's public keys for end-to-end encryption, and the encrypted backup of the current private key. */
interface Identity {
  /** All keys that the user has had. The version of a key is its position, counted from 1. */
  readonly keys: { publicKey: string; changedAt: string }[]
  backup: { encryptedPrivateKey: string; salt: string } | null
  updatedAt: string
}

/**
 * Accepts whole groups of four characters, with padding where the last group is short: TWFu and
 * TWE= match, TWE does not.
 */
const base64 = matching(/^(?:[A-Za-z0-9+/]{4})*(?:[A-Za-z0-9+/]{2}==|[A-Za-z0-9+/]{3}=)?$/)
/** 32 bytes in Base64. */
const publicKey = matching(/^[A-Za-z0-9+/]{43}=$/)

const identitiesIn = (state: State) => state.table<Identity>('identities')

/** Null for a user without an identity. */
export const keyVersionOf = (state: State, userId: string): number | null =>
  identitiesIn(state).get(userId)?.keys.length ?? null

/**
 * Version 1 is at index 0. Version 0, a version beyond the newest and a user without an identity
 * all give undefined.
 */
export const publicKeyOf = (state: State, userId: string, version: number): string | undefined =>
  identitiesIn(state).get(userId)?.keys[version - 1]?.publicKey

export function createIdentity(state: State, userId: string, publicKey: string, now: number) {
  // Checked before the write, so a second creation cannot replace the keys and the backup that are
  // already there.
  if (identitiesIn(state).has(userId)) throw new Refusal('security.user_identity.already_exists', 409)
  const changedAt = new Date(now).toISOString()
  identitiesIn(state).set(userId, { keys: [{ publicKey, changedAt }], backup: null, updatedAt: changedAt })
}

export const identities: Service = {
  path: '/security/api/v1',
  start(http, { state, signedIn, now }) {
    const identities = identitiesIn(state)
    const time = () => new Date(now()).toISOString()
    // Hands out the stored object itself as the table returns it. The two PUT routes change that
    // object in place and do not call set afterwards.
    const identityOf = (userId: string) => {
      const identity = identities.get(userId)
      if (!identity) throw new Refusal('security.user_identity.not_found')
      return identity
    }

    http.post('/UserIdentity/Create', signedIn, (c) => {
      const given = readBody(c, fields({ publicKey }))
      createIdentity(state, c.var.session.userId, given.publicKey, now())
      return c.body(null, 204)
    })

    http.get('/UserIdentity/PrivateKey', signedIn, (c) => {
      const { userId } = c.var.session
      const { keys, backup, updatedAt } = identityOf(userId)
      return c.json({
        userId,
        version: keys.length,
        encryptedPrivateKey: backup?.encryptedPrivateKey ?? null,
        salt: backup?.salt ?? null,
        createdAtUtc: keys[0]?.changedAt,
        updatedAtUtc: updatedAt,
        keyChangedAtUtc: keys.at(-1)?.changedAt,
      })
    })

    http.get('/UserIdentity/PublicKey/:userId', signedIn, (c) => {
      const userId = c.req.param('userId')
      const { keys } = identityOf(userId)
      // Without a version in the query the newest key is meant: with three keys the default is 3,
      // which is index 2.
      const { version = keys.length } = readQuery(c, fields({ version: optional(digits) }))
      const key = keys[version - 1]
      if (!key) throw new Refusal('security.user_identity.invalid_version')
      return c.json({ userId, publicKey: key.publicKey, version, keyChangedAtUtc: key.changedAt })
    })

    http.put('/UserIdentity/EncryptedPrivateKey', signedIn, (c) => {
      const backup = readBody(c, fields({ encryptedPrivateKey: base64, salt: base64 }))
      // Replaces the backup and the time of the update but leaves the keys alone, so the version
      // stays the same.
      Object.assign(identityOf(c.var.session.userId), { backup, updatedAt: time() })
      return c.body(null, 204)
    })

    http.put('/UserIdentity/ChangeKey', signedIn, (c) => {
      const given = readBody(
        c,
        fields({ publicKey, encryptedPrivateKey: optional(base64), salt: optional(base64) }),
      )
      const identity = identityOf(c.var.session.userId)
      const { encryptedPrivateKey, salt } = given
      // Set first, so that the new key can take over exactly the same time as its changedAt.
      identity.updatedAt = time()
      // Raises the version by one, for example from 1 to 2, while the former key can still be
      // fetched as version 1.
      identity.keys.push({ publicKey: given.publicKey, changedAt: identity.updatedAt })
      // An earlier backup is dropped, because it belongs to the earlier key.
      identity.backup = encryptedPrivateKey && salt ? { encryptedPrivateKey, salt } : null
      return c.body(null, 204)
    })
  },
}
