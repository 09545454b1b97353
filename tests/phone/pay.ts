import type { TextKey } from '../../src/core/texts/text_table'
import type { Phone } from './phone'

/** From home to the orders of memberships. */
export async function openOrders(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_orders')
  await phone.see('label.cancel_order')
}

/** Pays the order on screen, or does whatever else the gateway's page offers. */
export async function payAtGateway(phone: Phone, way: string, button: TextKey = 'label.continue_payment') {
  await phone.tap(button)
  await phone.page.getByRole('button', { name: new RegExp(`· ${way}$`) }).tap()
}

/** From home to everything that was paid; the programs come first. */
export async function openPurchases(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('earnings.payment_history')
}
