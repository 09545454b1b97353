import { expect } from 'vitest'
import { coach, friend } from '../../local_services/people/first_people'
import { journeyAtHome } from './journey'

journeyAtHome(
  'a coach follows and deletes chats in a long list, and finds somebody new to write to',
  async ({ takePhone, services }) => {
    const { residents } = services.services
    const phone = await takePhone({ of: coach })
    const people = residents.fillInbox(coach.id, { people: 20, messages: 20 })
    const [sara = '', other = ''] = people.slice(-2)
    await phone.open()
    await phone.tap('label.chats')
    // Finds a chat by the peer's id, because rows change their places while messages arrive.
    const chatWith = (id: string) => phone.page.locator(`[data-peer="${id}"]`)
    residents.say(coach.id, 'قرار فردا سر جایش است؟', { from: sara })
    await chatWith(sara).getByText('قرار فردا سر جایش است؟').waitFor()

    // The phone's back key undoes one step at a time.
    await chatWith(sara).click({ button: 'right' })
    await chatWith(other).tap()
    await phone.see('۲ انتخاب‌شده')
    await phone.tap('label.delete_chat')
    await phone.see('label.delete_chats_confirm')
    await phone.back()
    await phone.see('۲ انتخاب‌شده')
    await chatWith(other).tap()
    await phone.tap('label.delete_chat')
    await phone.page.getByRole('checkbox').check()
    await phone.tap('label.delete')
    await phone.page.getByText('قرار فردا سر جایش است؟').waitFor({ state: 'detached' })

    await phone.tap('label.search_people')
    await phone.write('mina', 'label.search.enter_user_name')
    await phone.page.getByRole('button', { name: friend.name }).tap()
    await phone.page.getByRole('button', { name: phone.words('label.show_messaging_page') }).tap()
    // Her answer would close the notice about the request.
    residents.moment = 1_000_000
    await phone.write('سلام مینا!', 'label.message')
    await phone.tap('label.send')
    await expect.poll(() => residents.read.at(-1)?.text).toBe('سلام مینا!')
    // A notice says that the friend has to answer before the coach can write more.
    await phone.see('chat.request_sent')
    await phone.back()
    await phone.back()
    await phone.find('textbox', 'label.search.enter_user_name').waitFor()
    await phone.back()
    await phone.page.locator('[data-peer]').first().getByText(friend.name).waitFor()

    await phone.goOffline()
    await phone.restart()
    await phone.tap('label.chats')
    await phone.see(friend.name)
  },
)
