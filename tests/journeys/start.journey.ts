import { coach } from '../../local_services/people/first_people'
import { signIn } from '../phone/sign_in'
import { journey } from './journey'

journey('a person signs in once and is at home at every later start', async ({ phone }) => {
  await signIn(phone, coach)
  await phone.restart()
  await phone.find('button', 'label.open_menu').waitFor()
})
