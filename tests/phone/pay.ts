import type { TextKey } from '../../src/core/texts/text_table'
import type { Phone } from './phone'

/** Leads from the home page to the orders of memberships. */
export async function openOrders(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_orders')
  await phone.see('label.cancel_order')
}

/** Opens the payment page for the order on screen, and taps the button that is named by `way`, such as "Pay". */
export async function payAtGateway(phone: Phone, way: string, button: TextKey = 'label.continue_payment') {
  await phone.tap(button)
  await phone.page.getByRole('button', { name: new RegExp(`· ${way}$`) }).tap()
}

/** Leads from the home page to all purchases, of which programs are shown first. */
export async function openPurchases(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('earnings.payment_history')
}
