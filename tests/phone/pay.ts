import type { Phone } from './phone'

/** From home to the orders of memberships. */
export async function openOrders(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_orders')
  await phone.see('label.cancel_order')
}

/** Pays the order on screen, or does whatever else the gateway's page offers. */
export async function payAtGateway(phone: Phone, way: string) {
  await phone.tap('label.continue_payment')
  await phone.page.getByRole('button', { name: new RegExp(`· ${way}$`) }).tap()
}
