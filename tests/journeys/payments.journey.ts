import { expect } from 'vitest'
import { athlete } from '../../local_services/people/first_people'
import { openOrders, openPurchases, payAtGateway } from '../phone/pay'
import { journeyAtHome } from './journey'

journeyAtHome(
  'a user who leaves the payment page can return and refuse, while another phone has to wait',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openOrders(phone)
    await phone.tap('label.continue_payment')
    await phone.page.getByRole('button', { name: /· Pay$/ }).waitFor()

    const other = await takePhone({ of: athlete, language: 'en', brightness: 'dark' })
    await other.open()
    await openOrders(other)
    await other.see('workspace.payment.awaiting_confirmation')

    await phone.back()
    await phone.see('commerce.payment.awaitingGateway')
    await phone.tap('label.workspace_orders')
    await payAtGateway(phone, 'Refuse')
    await phone.see('commerce.payment.cancelled')
    await phone.tap('label.workspace_orders')
    await phone.see('workspace.payment.previous_attempt_cancelled')
    await other.see('workspace.payment.previous_attempt_cancelled')
  },
)

journeyAtHome(
  'a user who never returned from the payment page finds the receipt later',
  async ({ takePhone, services }) => {
    const created = () => services.services.received.find('POST', '*/Payments').length
    const earlier = created()
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openOrders(phone)
    await payAtGateway(phone, 'Pay, without a way back')
    await phone.page.getByRole('status').waitFor()
    await phone.restart()
    await phone.see('commerce.payment.paid')
    await phone.tap('label.close')
    await openPurchases(phone)
    await phone.tap('purchases.sports_subscriptions', 'tab')
    await phone.see('label.membership_activated')
    const unpaid = phone.page.getByRole('button', { name: phone.words('label.continue_payment') })
    await expect.poll(() => unpaid.count()).toBe(0)
    expect(created() - earlier).toBe(1)
  },
)
