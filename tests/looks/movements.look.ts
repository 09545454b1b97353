import { coach } from '../../local_services/people/first_people'
import { openMovements } from '../phone/open_movements'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function movements(phone: Phone) {
  await signIn(phone, coach)
  await openMovements(phone)
  await phone.see('پرس سینه هالتر')
}

export const screens: Screens = {
  movements,
  movement_open: async (phone) => {
    await movements(phone)
    await phone.page
      .getByRole('button', { name: /پرس سینه هالتر/ })
      .first()
      .tap()
    await phone.find('button', 'workout.movement.attachment_actions').first().waitFor()
  },
}
