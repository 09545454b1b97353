import { expect } from 'vitest'
import { athlete } from '../../local_services/people/first_people'
import { openOrders, payAtGateway } from '../phone/pay'
import { journeyAtHome } from './journey'

journeyAtHome('an order is paid once, however its payer comes back', async ({ takePhone, services }) => {
  const phone = await takePhone({ of: athlete })
  await phone.open()
  await openOrders(phone)
  await phone.tap('label.continue_payment')
  await phone.page.getByRole('button', { name: /· Pay$/ }).waitFor()

  const other = await takePhone({ of: athlete, language: 'en', brightness: 'dark' })
  await other.open()
  await openOrders(other)
  await other.see('workspace.payment.awaiting_confirmation')

  // By the browser's own way back.
  await phone.back()
  await phone.see('commerce.payment.awaitingGateway')
  await phone.tap('label.workspace_orders')
  await payAtGateway(phone, 'Refuse')
  await phone.see('commerce.payment.cancelled')
  await phone.tap('label.workspace_orders')
  await phone.see('workspace.payment.previous_attempt_cancelled')

  // Not at all, until the application is started again.
  await payAtGateway(phone, 'Pay, without a way back')
  await phone.page.getByRole('status').waitFor()
  await phone.restart()
  await phone.see('commerce.payment.paid')
  await phone.tap('financial.close')
  await phone.restart()
  await phone.tap('label.open_menu')
  await phone.tap('earnings.payment_history')
  await phone.tap('purchases.sports_subscriptions', 'tab')
  await phone.see('label.membership_activated')
  await expect
    .poll(() => phone.page.getByRole('button', { name: phone.words('label.continue_payment') }).count())
    .toBe(0)

  const created = services.services.received.find('POST', '*/Payments')
  expect(created.map(({ status }) => status)).toEqual([200, 200])
})
