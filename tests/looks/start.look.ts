import { coach } from '../../local_services/people/first_people'
import { proveNumber, signIn } from '../phone/sign_in'
import type { Screens } from './look'

export const screens: Screens = {
  home: (phone) => signIn(phone, coach),
  home_not_ready: async (phone) => {
    phone.expectError('rate_limit_exceeded')
    phone.services.faults.order({
      method: 'GET',
      path: '/security/api/v1/UserIdentity/PrivateKey',
      answer: { status: 429 },
    })
    await phone.open()
    await proveNumber(phone, coach)
    await phone.see('label.retry')
  },
}
