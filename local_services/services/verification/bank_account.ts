/*
 * Keeps the bank accounts of users in one table and guards how they change. Callers fetch a record
 * with `findBank` or `findBankVersion` and hand it to `changeBank`, which edits it in place. Each
 * change raises `version`, so a client with an older copy is refused and an open inquiry about the
 * older version no longer matches.
 */
import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import { coach } from '../../people/first_people.ts'
import type { Identity, Place } from './identity.ts'

/** A bank account to which a user can withdraw earnings. */
export interface BankAccount {
  id: string
  userId: string
  iban: string
  label: string
  version: number
  /** The version of the user's national ID for which the account was verified; null if it was not. */
  verifiedFor: number | null
  archivedAt: number | null
}

const account = (
  digit: number,
  iban: string,
  label: string,
  rest: Partial<BankAccount>,
): [string, BankAccount] => {
  const id = `6a1d0000-0000-4000-8000-00000000040${digit}`
  // `rest` is spread last so that it can override the defaults before it.
  return [id, { id, userId: coach.id, iban, label, version: 1, verifiedFor: null, archivedAt: null, ...rest }]
}

const banksIn = ({ state, now }: Place) =>
  state.table<BankAccount>('bank_accounts', [
    account(1, 'IR510170000000100032345678', 'حساب اصلی', { verifiedFor: 2 }),
    account(2, 'IR500120000000002345678901', 'پس‌انداز', {}),
    account(3, 'IR300190000000209876543210', 'حساب قدیمی', { archivedAt: now() - 90 * 86_400_000 }),
  ])

export const banksOf = (place: Place, userId: string): BankAccount[] =>
  [...banksIn(place).values()].filter((bank) => bank.userId === userId)

export function findBank(place: Place, userId: string, id: string): BankAccount {
  const bank = banksIn(place).get(id)
  // Unknown, foreign and archived accounts get the same refusal.
  if (bank?.userId !== userId || bank.archivedAt !== null) throw new Refusal('financial_bank_not_found', 422)
  return bank
}

/** Returns the account, or refuses the request if the client does not know its latest version. */
export function findBankVersion(place: Place, userId: string, id: string, version: number): BankAccount {
  const bank = findBank(place, userId, id)
  if (bank.version !== version) throw new Refusal('financial_bank_version_conflict', 409)
  return bank
}

/**
 * Verification lapses without a write to the bank account: with `verifiedFor` 2 it holds while the
 * identity is at version 2, and ends when a new national ID makes that 3.
 */
export const isVerified = ({ verifiedFor }: BankAccount, { version, verifiedAt }: Identity): boolean =>
  verifiedAt !== null && verifiedFor === version

export function addBank(place: Place, userId: string, iban: string, label: string): void {
  refuseWrongIban(place, userId, iban)
  const id = randomUUID()
  const made = { id, userId, iban, label, version: 1, verifiedFor: null, archivedAt: null }
  banksIn(place).set(id, made)
}

/** An empty IBAN stands for the present one. */
export function changeBank(place: Place, bank: BankAccount, iban: string, label: string): void {
  if (iban !== '' && iban !== bank.iban) {
    // Once verified, an account keeps its IBAN; its label can still change.
    if (bank.verifiedFor !== null) throw new Refusal('financial_bank_immutable', 409)
    refuseWrongIban(place, bank.userId, iban)
    bank.iban = iban
  }
  Object.assign(bank, { label, version: bank.version + 1 })
}

function refuseWrongIban(place: Place, userId: string, iban: string): void {
  const digits = `${iban.slice(4)}1827${iban.slice(2, 4)}`
  const isRight =
    /^IR\d{24}$/.test(iban) && [...digits].reduce((rest, digit) => (rest * 10 + +digit) % 97, 0) === 1
  if (!isRight) throw new Refusal('financial_invalid_bank_account', 422)
  // Only the user's own active accounts count, so an archived IBAN can be added again.
  if (banksOf(place, userId).some((bank) => bank.iban === iban && bank.archivedAt === null))
    throw new Refusal('financial_bank_duplicate', 409)
}

/**
 * A ten-digit `0012345679` becomes `00****5679`. Text shorter than six characters makes `repeat`
 * throw.
 */
export const masked = (text: string): string =>
  `${text.slice(0, 2)}${'*'.repeat(text.length - 6)}${text.slice(-4)}`
