import { firstValueFrom } from 'rxjs'
import { expect, it } from 'vitest'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { forAccount } from '@/core/context/account_context'
import { NotificationInbox } from '@/domain/notifications/notification_inbox'
import { coach } from '../../../local_services/people/first_people'

const phones = connectedPhones()
const wording = { title: 'سلام', body: 'فردا خدمات یک ساعت در دسترس نیست.' }

function inboxOf({ get }: ConnectedPhone) {
  const inbox = forAccount(coach.id, get(NotificationInbox))
  const stored = () => firstValueFrom(inbox.watch('system'))
  const unread = () => firstValueFrom(inbox.watchUnread())
  return { inbox, stored, unread }
}

it('shows a message as unread on each phone of the account until it is read on one of them', async () => {
  const [here, there] = [inboxOf(await phones.take()), inboxOf(await phones.take())]
  phones.services.tell(coach.id, { fa: wording, en: wording })
  await expect.poll(here.unread).toBe(1)
  await expect.poll(there.unread).toBe(1)
  const [message] = await here.stored()
  expect(await here.inbox.markRead(message?.id ?? '')).toMatchObject({ ok: true })
  await expect.poll(there.unread).toBe(0)
  // The message stays in the list.
  expect(await there.stored()).toMatchObject([{ id: message?.id, isRead: true }])
})
