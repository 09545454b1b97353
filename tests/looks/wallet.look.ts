/*
 * Shows the money side of the app: earnings, transactions, bank accounts, the check of identity,
 * and withdrawals. Some looks use the data of the local services, while others replace it through
 * answer, which has to come before the page that reads it is opened. atEarnings is the common
 * start for the coach, and the pages for bank accounts and withdrawals are reached from there.
 * identity and request build full answers from defaults, so a look names just the fields that
 * matter to it.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { openBankAction, openEarnings, openTransactions } from '../phone/open_wallet'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

const atEarnings = async (phone: Phone) => {
  await signIn(phone, coach)
  await openEarnings(phone)
}

/**
 * The 99 times let the page ask again, for example after it is opened anew, without falling back
 * to the data of the service.
 */
const answer = (phone: Phone, path: string, body: unknown) =>
  phone.services.faults.order({ method: 'GET', path, times: 99, answer: { status: 200, body } })

/** Makes the service return no earnings and no transactions, as for a new user. */
const haveNothing = (phone: Phone) => {
  answer(phone, '*/Earnings', { pendingRial: 0, availableRial: 0, reservedRial: 0 })
  for (const path of ['*/Earnings/sales', '*/WalletFinance/activities'])
    answer(phone, path, { items: [], hasNextPage: false })
}

/**
 * The changes are spread last and win over the defaults, so a null passed in replaces the masked
 * value instead of being ignored.
 */
const identity = (changes: object) => ({
  enabled: true,
  isVerified: false,
  identityFeeRial: 250_000,
  bankAccountFeeRial: 150_000,
  maskedNationalId: '00******79',
  maskedMobile: '+9*******0001',
  version: 1,
  ...changes,
})

/**
 * Takes the state first and returns the look, so that the verification entries differ in their
 * data and share one path. With no requests the check can begin; a request with status NotMatched
 * replaces the default Paid and shows a failed check.
 */
const atVerification = (changes: object, requests: object[]) => async (phone: Phone) => {
  answer(phone, '*/FinancialVerification', identity(changes))
  answer(phone, '*/FinancialVerification/requests', requests)
  await atEarnings(phone)
  await phone.tap('earnings.my_bank_accounts')
  await phone.tap('financial.verification_step_identity')
  await phone.see('financial.identity_hint')
}

const request = (changes: object) => ({
  id: 'request',
  kind: 'Identity',
  status: 'Paid',
  feeRial: 250_000,
  identityVersion: 1,
  ...changes,
})

export const screens: Screens = {
  earnings: async (phone) => {
    await atEarnings(phone)
    // The amounts are hidden until this is tapped. The row below is found by its aria-expanded
    // attribute, as its text depends on the data.
    await phone.tap('earnings.show_amounts')
    await phone.page.locator('[aria-expanded]').first().tap()
  },
  earnings_none: async (phone) => {
    haveNothing(phone)
    await atEarnings(phone)
    await phone.see('earnings.empty')
  },
  earnings_one: async (phone) => {
    // Tests the width of very large amounts. They lie above Number.MAX_SAFE_INTEGER, where a
    // number of this size can hold even integers only. 9,999,999,999,999,990 minus 15 would be
    // ...975, which is odd and lies halfway between ...974 and ...976; it is rounded to ...976,
    // and netRial says the same.
    const sale = {
      orderId: 'one',
      categoryId: 'gone',
      assignmentId: 'one',
      grossRial: 9_999_999_999_999_990,
      commissionRial: 15,
      netRial: 9_999_999_999_999_976,
      createdAtUtc: new Date().toISOString(),
      ...{ pendingRial: 0, availableRial: 0, reservedRial: 0, paidRial: 0, reversedRial: 0 },
    }
    // Ten rials are one toman, so these small amounts are not whole tomans: 15 is 1.5, 5 is 0.5
    // and 1 is 0.1.
    const balance = { pendingRial: 15, availableRial: sale.netRial, reservedRial: 5, debtRial: 1 }
    answer(phone, '*/Earnings', balance)
    answer(phone, '*/Earnings/sales', { items: [sale], hasNextPage: false })
    await atEarnings(phone)
    await phone.tap('earnings.show_amounts')
    await phone.page.locator('[aria-expanded]').first().tap()
  },
  transactions: async (phone) => {
    await signIn(phone, coach)
    await openTransactions(phone)
  },
  transactions_athlete: async (phone) => {
    await signIn(phone, athlete)
    await openTransactions(phone)
  },
  transactions_none: async (phone) => {
    // Comes before signing in, so that no real activity is loaded first.
    haveNothing(phone)
    await signIn(phone, athlete)
    await openTransactions(phone)
    await phone.see('wallet.empty')
  },
  transaction_filters: async (phone) => {
    await signIn(phone, coach)
    await openTransactions(phone)
    await phone.tap('label.filters')
    await phone.see('label.apply_filters')
  },
  transaction_details: async (phone) => {
    await signIn(phone, athlete)
    await openTransactions(phone)
    // The transaction is found by its amount, in Persian or Latin digits. This works as long as a
    // single entry shows 1,150,000, since a tap needs exactly one match.
    await phone.page.getByText(/۱٬۱۵۰٬۰۰۰|1,150,000/).tap()
    await phone.see('financial.transaction_details')
  },
  bank_accounts: async (phone) => {
    await atEarnings(phone)
    await phone.tap('earnings.my_bank_accounts')
    await phone.see('financial.add_bank')
  },
  bank_accounts_none: async (phone) => {
    // Without a national ID and with an empty list, the page is that of a coach who has entered
    // nothing yet.
    answer(phone, '*/FinancialVerification', identity({ maskedNationalId: null }))
    answer(phone, '*/FinancialVerification/bank-accounts', [])
    await atEarnings(phone)
    await phone.tap('earnings.my_bank_accounts')
    await phone.see('financial.no_bank_accounts')
  },
  bank_editor: async (phone) => {
    await atEarnings(phone)
    await phone.tap('earnings.my_bank_accounts')
    await phone.tap('financial.add_bank')
    // An Iranian IBAN has 26 characters, so these four are an unfinished number, and saving is
    // tapped with the editor still in that state.
    await phone.write('IR51', 'financial.iban')
    await phone.tap('label.save')
  },
  bank_verified: async (phone) => {
    await atEarnings(phone)
    await openBankAction(phone, 'financial.verify_bank')
    await phone.see('financial.bank_hint')
  },
  archived_accounts: async (phone) => {
    await atEarnings(phone)
    await phone.tap('earnings.my_bank_accounts')
    await phone.tap('financial.archived_accounts')
  },
  verification_begin: atVerification({}, []),
  verification_retry: atVerification({}, [request({ retryVersion: '1' })]),
  verification_not_matched: atVerification({}, [request({ status: 'NotMatched', resultCode: 'x' })]),
  withdrawal: async (phone) => {
    await atEarnings(phone)
    await phone.tap('earnings.withdraw')
    // The field takes tomans, while the services count in rials: 1,234,567 tomans are 12,345,670
    // rials.
    await phone.write('1234567', 'financial.amount_toman')
  },
  withdrawal_confirm: async (phone) => {
    await atEarnings(phone)
    await phone.tap('earnings.withdraw')
    await phone.write('1234567', 'financial.amount_toman')
    await phone.tap('label.continue')
    await phone.see('financial.confirm_withdrawal')
  },
  withdrawal_unknown: async (phone) => {
    // The order covers two requests, so a second attempt fails like the first. The steps are those
    // of withdrawal_details, but the flow ends at the offer to give up the withdrawal instead of
    // at its details.
    phone.services.faults.order({
      method: 'POST',
      path: '*/WalletFinance/withdrawals',
      answer: 'refused',
      times: 2,
    })
    // The path is a part of the error that the refused request causes, and it is announced before
    // that request is sent.
    phone.expectError('WalletFinance/withdrawals')
    await atEarnings(phone)
    await phone.tap('earnings.withdraw')
    await phone.write('1234567', 'financial.amount_toman')
    await phone.tap('label.continue')
    await phone.tap('financial.confirm')
    await phone.see('financial.give_up_withdrawal')
  },
  withdrawal_details: async (phone) => {
    await atEarnings(phone)
    await phone.tap('earnings.withdraw')
    await phone.write('1234567', 'financial.amount_toman')
    await phone.tap('label.continue')
    await phone.tap('financial.confirm')
    // The offer to cancel appears once the withdrawal exists, so this look needs the confirmation
    // to succeed.
    await phone.see('financial.cancel_withdrawal')
  },
}
