import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { chooseForMessage, findAndOpenChat, send, textsOf } from '../phone/open_chat'
import type { Phone } from '../phone/phone'
import { type Journey, journeyAtHome } from './journey'

/** The coach and the athlete, each with their chat with the other one in front. */
async function openBoth(takePhone: Journey['takePhone']): Promise<[Phone, Phone]> {
  const phones: [Phone, Phone] = [
    await takePhone({ of: coach }),
    await takePhone({ of: athlete, language: 'en', brightness: 'dark' }),
  ]
  await Promise.all(phones.map((phone) => phone.open()))
  await Promise.all([
    findAndOpenChat(phones[0], athlete.name, 'arash'),
    findAndOpenChat(phones[1], coach.name, 'niloofar'),
  ])
  return phones
}

const messageField = (phone: Phone) => phone.find('textbox', 'label.message')

journeyAtHome('two people write at once, answer, edit and delete', async ({ takePhone }) => {
  const [mine, theirs] = await openBoth(takePhone)
  await send(mine, 'سلام')
  await mine.tap('label.ok')
  await theirs.see('سلام')
  await Promise.all([send(mine, 'سلام آرش!'), send(theirs, 'Hi coach!')])
  await Promise.all([mine.see('Hi coach!'), theirs.see('سلام آرش!')])
  expect(await textsOf(mine)).toEqual(await textsOf(theirs))

  await messageField(theirs).fill('On my')
  await mine.see('در حال نوشتن')
  await chooseForMessage(theirs, 'سلام آرش!', 'menu.reply')
  await theirs.find('button', 'label.cancel').waitFor()
  await theirs.back()
  await expect.poll(() => theirs.find('button', 'label.cancel').count()).toBe(0)
  await chooseForMessage(theirs, 'سلام آرش!', 'menu.reply')
  await send(theirs, 'On my way')
  await mine.see('On my way')
  const quote = mine.page.getByRole('article').filter({ hasText: 'On my way' }).getByText('سلام آرش!')
  await quote.waitFor()

  await mine.write('یک لحظه', 'label.message')
  await chooseForMessage(mine, 'سلام آرش!', 'chat.edit_message')
  await expect.poll(() => messageField(mine).inputValue()).toBe('سلام آرش!')
  await messageField(mine).fill('سلام آرش جان!')
  await mine.tap('label.save')
  await theirs.see('سلام آرش جان!')
  expect(await messageField(mine).inputValue()).toBe('یک لحظه')

  await chooseForMessage(theirs, 'Hi coach!', 'menu.delete')
  await theirs.tap('chat.delete_for_everyone', 'checkbox')
  await theirs.tap('label.delete')
  await expect.poll(() => textsOf(mine)).toEqual(['سلام', 'سلام آرش جان!', 'On my way'])
  await mine.back()
  await mine.see('label.show_messaging_page')
})

journeyAtHome(
  'what is written without a network survives a restart and goes later',
  async ({ takePhone }) => {
    const [mine, theirs] = await openBoth(takePhone)
    await send(theirs, 'Are you there?')
    await mine.see('Are you there?')
    await mine.page.context().setOffline(true)
    await mine.see('gate.wait_for_network')
    await chooseForMessage(mine, 'Are you there?', 'menu.reply')
    await send(mine, 'بله، در راهم')
    await mine.see('بله، در راهم')
    await mine.write('و یک چیز', 'label.message')

    await mine.restart()
    await mine.tap('label.chats')
    await mine.page.getByRole('button', { name: athlete.name }).tap()
    await mine.see('بله، در راهم')
    await expect.poll(() => messageField(mine).inputValue()).toBe('و یک چیز')
    expect(await theirs.page.getByText('بله، در راهم').count()).toBe(0)

    await mine.page.context().setOffline(false)
    await theirs.see('بله، در راهم')
    await mine.tap('label.send')
    await theirs.see('و یک چیز')
    expect(await textsOf(mine)).toEqual(await textsOf(theirs))
  },
)
