import { coach } from '../../local_services/people/first_people'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

export const screens: Screens = {
  home: (phone) => signIn(phone, coach),
}
