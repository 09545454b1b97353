import { expect } from 'vitest'
import { coach, friend } from '../../local_services/people/first_people'
import { receiveNotifications, tapNotification } from '../phone/system_notifications'
import { journeyAtHome } from './journey'

journeyAtHome('a tap on a notification of a closed application opens the chat', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  await phone.open()
  await receiveNotifications(phone)
  await phone.close()
  phone.services.residents.say(coach.id, 'فردا می‌آیی؟')
  await expect.poll(() => phone.notifications()).toHaveLength(1)
  await tapNotification(phone, 'یک پیام جدید دارید')
  await phone.open()
  await phone.find('textbox', 'label.message').waitFor()
  await phone.see('فردا می‌آیی؟')
  expect(await phone.notifications()).toEqual([])
  await phone.back()
  await phone.find('button', 'label.open_menu').waitFor()
})

journeyAtHome('a new message shows a banner once, but not if its chat is open', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  const { residents } = phone.services
  const [sara = ''] = residents.fillInbox(coach.id, { people: 1, messages: 1 })
  residents.say(coach.id, 'سلام')
  phone.services.received.clear()
  await phone.open()
  await receiveNotifications(phone)
  await phone.tap('label.chats')
  await phone.page.locator(`[data-peer="${friend.id}"]`).tap()
  await phone.find('textbox', 'label.message').waitFor()
  const banners = await phone.page.evaluateHandle(() => {
    const seen: Element[] = []
    new MutationObserver(() => {
      const banner = document.querySelector('[role=alert]')
      if (banner && !seen.includes(banner)) seen.push(banner)
    }).observe(document.body, { childList: true })
    return seen
  })

  residents.say(coach.id, 'می‌خوانی؟')
  await phone.see('می‌خوانی؟')
  residents.say(coach.id, 'من هم هستم', { from: sara })
  const banner = phone.page.getByRole('alert')
  await banner.waitFor()
  await banner.waitFor({ state: 'detached' })
  await phone.receivePushes()
  // Once this message has a banner, everything before it has been processed.
  residents.say(coach.id, 'هنوز هستم', { from: sara })
  await banner.waitFor()
  expect(await banners.evaluate((seen) => seen.length)).toBe(2)
})
