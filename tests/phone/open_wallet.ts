import type { TextKey } from '@/core/texts/text_table'
import type { Phone } from './phone'

/** Leads from a coach's home page to the earnings. */
export async function openEarnings(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('earnings.title')
  await phone.see('earnings.available_balance')
}

/** Leads from the home page to the list of all transactions. */
export async function openTransactions(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('earnings.payment_history')
  await phone.tap('financial.transactions', 'tab')
  await phone.find('button', 'label.filters').waitFor()
}

/** Leads from the earnings to the bank accounts, and chooses an action for the first of them. */
export async function openBankAction(phone: Phone, action: TextKey) {
  await phone.tap('earnings.my_bank_accounts')
  await phone.find('button', 'financial.bank_actions').first().tap()
  await phone.tap(action)
}
