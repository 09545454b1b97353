import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { addAccount } from '../phone/add_account'
import { proveNumber, signIn } from '../phone/sign_in'
import { receiveNotifications, tapNotification } from '../phone/system_notifications'
import { journey } from './journey'

journey('a tapped notification switches to its account, and the last tap counts', async ({ phone }) => {
  const { residents } = phone.services
  await signIn(phone, coach)
  await addAccount(phone)
  await proveNumber(phone, athlete)
  await phone.find('button', 'label.open_menu').waitFor()
  await receiveNotifications(phone, 2)
  await phone.close()
  residents.say(coach.id, 'نیلوفر، بیداری؟')
  residents.say(athlete.id, 'آرش، کجایی؟')
  await expect.poll(() => phone.notifications()).toHaveLength(2)

  await phone.open()
  await phone.find('button', 'label.open_menu').waitFor()
  await tapNotification(phone, `${coach.id}/`)
  await tapNotification(phone, `${athlete.id}/`)
  await phone.see('آرش، کجایی؟')

  residents.say(coach.id, 'نیلوفر، بیدار شو!')
  await phone.page.getByRole('alert').locator('xpath=..').getByRole('button').first().tap()
  await phone.see('نیلوفر، بیداری؟')
  await phone.see('نیلوفر، بیدار شو!')
})
