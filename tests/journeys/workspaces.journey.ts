/*
 * Lets an athlete switch to a sport whose membership has ended, restart without a network, and
 * renew the membership. The first renewal runs into an open order, so that order is cancelled and
 * the renewal is done again from the beginning.
 */
import { athlete } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { journeyAtHome } from './journey'

const mine = '/workspace/api/MyWorkspaces'

async function openSport(phone: Phone, name: string) {
  await phone.tap('label.open_menu')
  const card = phone.page.getByRole('button', { name: phone.words('label.current_workspace') })
  // Holds the card for 600 ms, because the list of sports opens on a long press.
  await card.click({ delay: 600 })
  await phone.page.getByRole('button', { name }).last().click()
  // Goes back only after the button for joining has disappeared, when the list is closed.
  await phone.find('button', 'label.join_workspace').waitFor({ state: 'hidden' })
  await phone.back()
}

/**
 * Stops after sending the request, because its outcome differs: the first call meets an open
 * order, the second succeeds.
 */
async function renew(phone: Phone) {
  await phone.tap('sports.subscription.renew')
  // The sport has to be ticked already, as nothing here ticks it.
  await phone.page.getByRole('checkbox', { name: 'شنا', checked: true }).waitFor()
  await phone.tap('label.continue')
  await phone.write('hediye', 'label.discount_code')
  await phone.see('label.free')
  await phone.tap('label.continue')
  await phone.tap('label.create_workspace_request')
}

journeyAtHome(
  'an athlete opens another sport in spite of a slow service, and renews a membership that has ended',
  async ({ takePhone, services }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    // The list of the athlete's sports arrives late, and still has the previous sport first.
    services.services.faults.order({ method: 'GET', path: mine, delay: 3000 })
    await openSport(phone, 'شنا')
    await phone.see('sports.subscription.read_only')

    await phone.goOffline()
    await phone.restart()
    // With the network off, this can only come from what the phone has kept.
    await phone.see('sports.subscription.read_only')
    await phone.goOnline()

    await renew(phone)
    // Another order of the athlete is still open, and has to be cancelled first.
    await phone.page.getByRole('button', { name: phone.words('workspace.open_order_exists') }).click()
    // Cancelling takes two taps on buttons with the same label.
    await phone.tap('label.cancel_order')
    await phone.tap('label.cancel_order')
    await phone.see('label.order_cancelled')
    await phone.back()
    await renew(phone)
    await phone.see('label.workspace_request_created')
    await phone.find('button', 'sports.subscription.renew').waitFor({ state: 'hidden' })
  },
)
