import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { addAccount } from '../phone/add_account'
import { findAndOpenChat, send } from '../phone/open_chat'
import type { Phone } from '../phone/phone'
import { proveNumber } from '../phone/sign_in'
import { receiveNotifications } from '../phone/system_notifications'
import { journeyAtHome } from './journey'

const devices = '/notification/api/notifications/devices'

/** Lets the friend write to one of the accounts, and returns to how many phones the services push the message. */
function write({ services: { residents, outbox } }: Phone, { id }: { id: string }): number {
  const before = outbox.messages.length
  residents.say(id, 'سلام')
  return outbox.messages.length - before
}

journeyAtHome('the first message makes the browser ask for permission to notify', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  const permission = () => phone.page.evaluate(() => Notification.permission)
  await phone.open()
  await findAndOpenChat(phone, athlete.name, 'arash')
  expect(await permission()).toBe('default')
  await send(phone, 'سلام')
  // Browsers that a test controls deny the permission at once.
  await expect.poll(permission).toBe('denied')
})

journeyAtHome('push messages stop with the permission, and come back with it', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  const { received } = phone.services
  await phone.open()
  await receiveNotifications(phone)
  await phone.forbidNotifications()
  await expect.poll(() => received.find('DELETE', devices).at(-1)?.status).toBe(204)

  received.clear()
  await receiveNotifications(phone)
  await phone.close()
  write(phone, coach)
  await expect.poll(() => phone.notifications()).toHaveLength(1)
})

journeyAtHome(
  'a user who has signed out gets no more notifications, even while the service does not know it yet',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    const { received, faults } = phone.services
    received.clear()
    await phone.open()
    await addAccount(phone)
    await proveNumber(phone, coach)
    await phone.find('heading', 'label.identity_recovery_title').waitFor()
    await receiveNotifications(phone, 2)

    const phones = write(phone, coach)
    phone.expectError(devices)
    faults.order({ method: 'DELETE', path: devices, times: 100, answer: 'refused' })
    await phone.back()
    await phone.tap('label.logout')
    await phone.see('label.logout_confirm')
    await phone.tap('label.logout')
    await phone.find('button', 'label.open_menu').waitFor()
    await phone.close()
    expect(write(phone, coach)).toBe(phones)
    const wording = { title: 'سلام', body: 'سلام' }
    phone.services.tell(athlete.id, { fa: wording, en: wording })
    const [title, body] = [
      phone.words('notifications.system_title'),
      phone.words('notifications.system_body'),
    ]
    await expect.poll(() => phone.notifications()).toEqual([`${title}: ${body}`])

    faults.clear()
    await phone.open()
    await expect.poll(() => received.find('DELETE', devices).at(-1)?.status).toBe(204)
    expect(write(phone, coach)).toBe(phones - 1)
  },
)
