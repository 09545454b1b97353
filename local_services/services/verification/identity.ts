/*
 * Keeps one identity record per user, with the present national ID, its version and the earlier
 * ones. `setNationalId` edits the record that `identityOf` returns, and other code compares
 * `version` to notice that a verification or an inquiry belongs to an earlier ID.
 */
import { randomUUID } from 'node:crypto'
import type { Frame } from '../../frame/service.ts'
import { coach } from '../../people/first_people.ts'

export type Place = Pick<Frame, 'state' | 'now'>

/** A user's national ID, and whether it was verified. */
export interface Identity {
  nationalId: string | null
  /** Increases whenever the national ID changes. */
  version: number
  /** Milliseconds since the epoch. */
  verifiedAt: number | null
  /**
   * Newest first.
   */
  former: { id: string; nationalId: string; reason: 'Changed' | 'Archived'; archivedAt: number }[]
}

export const coachNationalId = '0012345679'

export function identityOf({ state, now }: Place, userId: string): Identity {
  const known = state.table<Identity>('financial_identities', [
    [
      coach.id,
      {
        nationalId: coachNationalId,
        version: 2,
        verifiedAt: now() - 150 * 86_400_000,
        former: [
          {
            id: randomUUID(),
            nationalId: '1112223339',
            reason: 'Changed',
            archivedAt: now() - 160 * 86_400_000,
          },
        ],
      },
    ],
  ])
  const identity = known.get(userId) ?? { nationalId: null, version: 1, verifiedAt: null, former: [] }
  // Stored even when just made, because callers change the returned object and expect the change
  // to last.
  known.set(userId, identity)
  return identity
}

/** A changed national ID has to be verified again. */
export function setNationalId(place: Place, userId: string, nationalId: string | null): void {
  const identity = identityOf(place, userId)
  // Sending the same ID again keeps its verification and version.
  if (identity.nationalId === nationalId) return
  if (identity.nationalId !== null) {
    identity.former.unshift({
      id: randomUUID(),
      nationalId: identity.nationalId,
      reason: nationalId === null ? 'Archived' : 'Changed',
      archivedAt: place.now(),
    })
  }
  // A first ID takes a new record from version 1 to 2 and adds nothing to `former`; removing it
  // later gives version 3 and an `Archived` entry.
  Object.assign(identity, { nationalId, version: identity.version + 1, verifiedAt: null })
}
