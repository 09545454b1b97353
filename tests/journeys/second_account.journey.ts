import { athlete, coach } from '../../local_services/people/first_people'
import { addAccount } from '../phone/add_account'
import { makeNewKey } from '../phone/make_new_key'
import { tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { proveNumber } from '../phone/sign_in'
import { journeyAtHome } from './journey'

const seeHome = (phone: Phone) => phone.find('button', 'label.open_menu').waitFor()

/** Works from the drawer, and from the pages that an account shows when it cannot open its home page. */
async function switchTo(phone: Phone, { mobile }: { mobile: string }) {
  await phone.tap('drawer.switch_account')
  await tapTile(phone, mobile)
}

journeyAtHome(
  'a second account whose setup is incomplete does not lock the user out of the first one',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    // The coach's key is only on the coach's own phone, so it has to be recovered here.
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

    // Now the service cannot say whether the coach has a key.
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
