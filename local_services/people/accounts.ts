import { randomBytes, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto'
import { Refusal } from '../frame/refusal.ts'
import type { State } from '../frame/state.ts'
import { athlete, coach } from './first_people.ts'

export interface Account {
  readonly id: string
  mobile: string
  /** The address for the code that is needed to reset the two-step password. Kept when the password is switched off. */
  email: string | null
  /** Salt and hash of the two-step password; null while it is off. */
  password: string | null
  readonly createdAt: number
  deletedAt: number | null
}

export class Accounts {
  private readonly accounts: Map<string, Account>

  constructor(
    state: State,
    private readonly now: () => number,
  ) {
    const first = [coach, athlete].map(({ id, mobile }) => [id, this.fresh(id, mobile)] as const)
    this.accounts = state.table('accounts', first)
  }

  find(id: string): Account | undefined {
    return this.accounts.get(id)
  }

  get(id: string): Account {
    const account = this.accounts.get(id)
    if (!account) throw new Refusal('security.user.not_found')
    return account
  }

  /** Finds the account with this number. Deleted accounts do not count, so their numbers can be used again. */
  withMobile(mobile: string): Account | undefined {
    return [...this.accounts.values()].find(
      (account) => account.mobile === mobile && account.deletedAt === null,
    )
  }

  create(mobile: string, id: string = randomUUID()): Account {
    const account = this.fresh(id, mobile)
    this.accounts.set(account.id, account)
    return account
  }

  private fresh(id: string, mobile: string): Account {
    return { id, mobile, email: null, password: null, createdAt: this.now(), deletedAt: null }
  }
}

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${scryptSync(password, salt, 32).toString('hex')}`
}

/** Returns false also if either argument is missing. */
export function isPassword(password: string | undefined, hashed: string | null | undefined): boolean {
  if (password === undefined || typeof hashed !== 'string') return false
  const [salt = '', hash = ''] = hashed.split(':')
  return timingSafeEqual(scryptSync(password, Buffer.from(salt, 'hex'), 32), Buffer.from(hash, 'hex'))
}
