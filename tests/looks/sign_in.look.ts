/*
 * Shows the two steps of signing in: the empty field for a number, and the request for a code
 * after the coach's number is sent.
 */
import { coach } from '../../local_services/people/first_people'
import type { Screens } from './look'

export const screens: Screens = {
  sign_in: async (phone) => {
    await phone.open()
    await phone.see('label.enter_phone_number')
  },
  sign_in_code: async (phone) => {
    await phone.open()
    await phone.write(coach.mobile, 'label.phone_number')
    await phone.tap('label.continue')
    await phone.see('label.enter_verification_code')
  },
}
