import { athlete } from '../../local_services/people/first_people'
import { openOrders, payAtGateway } from '../phone/pay'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

const atOrders = async (phone: Phone) => {
  await signIn(phone, athlete)
  await openOrders(phone)
}

export const screens: Screens = {
  orders: atOrders,
  payment_page: async (phone) => {
    await atOrders(phone)
    await phone.tap('label.continue_payment')
    await phone.page.getByRole('button', { name: 'Refuse' }).waitFor()
  },
  receipt_paid: async (phone) => {
    await atOrders(phone)
    await payAtGateway(phone, 'Pay')
    await phone.see('commerce.payment.paid')
  },
  receipt_refused: async (phone) => {
    await atOrders(phone)
    await payAtGateway(phone, 'Refuse')
    await phone.see('commerce.payment.cancelled')
  },
  receipt_waiting: async (phone) => {
    await atOrders(phone)
    await payAtGateway(phone, 'Pay, confirmed 20 seconds later')
    await phone.see('commerce.payment.awaitingGateway')
  },
}
