import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { secondCoach } from '../../local_services/people/training'
import { addAccount } from '../phone/add_account'
import { tapTile } from '../phone/open_security'
import { openRequests, openSportsProfile } from '../phone/open_sports_profile'
import type { Phone } from '../phone/phone'
import { proveNumber, signIn } from '../phone/sign_in'
import { journey } from './journey'

journey('an athlete leaves a coach, sends a new request, and the coach accepts it', async ({ phone }) => {
  await signIn(phone, athlete)
  await openRequests(phone)
  await phone.see(secondCoach.name)
  await phone.tap('label.accept')
  await phone.see('sports.relationship.end_current_first')
  await phone.tap('sports.relationship.view_current_coach')
  await confirm(phone, 'label.end_relationship')
  await phone.find('button', 'label.send_coaching_request').waitFor()

  await phone.back()
  await confirm(phone, 'label.reject')
  // After the answer, the profile of the other person opens, with the state of the relationship.
  await phone.find('heading', 'label.workspace_profile').waitFor()
  await phone.see('label.request_rejected')
  await phone.back()
  await phone.see('label.no_incoming_requests')
  await phone.back()

  await openSportsProfile(phone)
  await phone.see('label.no_current_mentor')
  await tapTile(phone, 'sports.history.former_coaches')
  await tapTile(phone, coach.name)
  await phone.tap('label.send_coaching_request')
  await phone.see('label.request_pending')
  // The request is shown as pending while it is still being sent. The button appears after the answer.
  await phone.find('button', 'label.cancel').waitFor()
  await phone.restart()

  await addAccount(phone)
  await proveNumber(phone, coach)
  await openRequests(phone)
  // The answer is so slow that the coach has left the page before it arrives.
  const path = '*/sports/relationship-requests/*/accept'
  const accepted = () => phone.services.received.find('POST', path).map(({ status }) => status)
  phone.services.faults.order({ method: 'POST', path, delay: 3000 })
  await phone.see(athlete.name)
  await phone.find('button', 'label.accept').first().tap()
  await expect.poll(accepted).toHaveLength(1)
  await phone.back()
  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_account')
  await tapTile(phone, athlete.name)
  await phone.see('drawer.current_account')
  await phone.page.getByRole('button', { name: coach.name }).waitFor({ state: 'detached' })
  await phone.back()
  await expect.poll(accepted).toEqual([200])

  await openSportsProfile(phone)
  await tapTile(phone, coach.name)
  await phone.see('label.relationship_active')
})

async function confirm(phone: Phone, action: 'label.end_relationship' | 'label.reject') {
  await phone.tap(action)
  await phone.see('label.confirm_action')
  await phone.tap(action)
}
