import { athlete, coach } from '../../local_services/people/first_people'
import { addAccount } from '../phone/add_account'
import { makeNewKey } from '../phone/make_new_key'
import { tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { proveNumber } from '../phone/sign_in'
import { journeyAtHome } from './journey'

const seeHome = (phone: Phone) => phone.find('button', 'label.open_menu').waitFor()

/** From the drawer, or from a page that keeps an account. */
async function switchTo(phone: Phone, { mobile }: { mobile: string }) {
  await phone.tap('drawer.switch_account')
  await tapTile(phone, mobile)
}

journeyAtHome(
  'a second account that lacks something does not keep its owner from the first one',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    // The coach's key is on the coach's phone.
    await addAccount(phone)
    await proveNumber(phone, coach)
    await phone.find('heading', 'label.identity_recovery_title').waitFor()
    await phone.back()
    await phone.restart()
    await phone.find('heading', 'label.identity_recovery_title').waitFor()
    await switchTo(phone, athlete)
    await seeHome(phone)
    await phone.restart()
    await seeHome(phone)

    // Now nobody can say whether the coach has a key.
    phone.expectError('server_error')
    const path = '/security/api/v1/UserIdentity/PrivateKey'
    phone.services.faults.order({ method: 'GET', path, answer: { status: 500 } })
    await phone.tap('label.open_menu')
    await switchTo(phone, coach)
    await phone.see('label.problem_has_occurred')
    await switchTo(phone, athlete)
    await seeHome(phone)

    await phone.tap('label.open_menu')
    await switchTo(phone, coach)
    await makeNewKey(phone, 'green horse 8')
    // The drawer in which the coach was chosen has not come back by itself: it would lie over the menu button.
    await addAccount(phone)
    await proveNumber(phone, { mobile: '+989121112233' })
    await phone.see('profile_onboarding.name')
    await phone.back()
    await phone.tap('label.logout')
    await phone.see('label.logout_confirm')
    await phone.tap('label.logout')
    await seeHome(phone)
    await phone.tap('label.open_menu')
    await phone.see(athlete.name)
  },
)
