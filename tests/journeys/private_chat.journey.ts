import { expect } from 'vitest'
import { athlete, coach, friend } from '../../local_services/people/first_people'
import { chooseForMessage, messageField, openBothSides, send, textsOf } from '../phone/open_chat'
import { swipe } from '../phone/swipe'
import { journeyAtHome } from './journey'

journeyAtHome('two people write at the same time, reply, edit and delete', async ({ takePhone }) => {
  const [mine, theirs] = await openBothSides(takePhone)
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
  const { y = 0 } = (await theirs.page.locator('article .text', { hasText: 'سلام آرش!' }).boundingBox()) ?? {}
  await swipe(theirs, { x: 300, y: y + 10 }, { x: 170, y: y + 10 })
  // Even the first tap after a quick swipe has to work.
  await theirs.tap('label.cancel')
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
  // The second tap of a double tap does not send the draft that comes back.
  await mine.find('button', 'label.save').click({ clickCount: 2, delay: 100 })
  await theirs.see('سلام آرش جان!')
  const quotes = () =>
    Promise.all([mine, theirs].map(({ page }) => page.locator('.quote .words').allTextContents()))
  await expect.poll(quotes).toEqual([['سلام آرش جان!'], ['سلام آرش جان!']])
  expect(await messageField(mine).inputValue()).toBe('یک لحظه')

  await chooseForMessage(theirs, 'Hi coach!', 'label.delete')
  await theirs.tap('chat.delete_for_everyone', 'checkbox')
  await theirs.tap('label.yes')
  await expect.poll(() => textsOf(mine)).toEqual(['سلام', 'سلام آرش جان!', 'On my way'])

  await chooseForMessage(mine, 'سلام آرش جان!', 'label.delete')
  await mine.tap('chat.delete_for_everyone', 'checkbox')
  await mine.tap('label.yes')
  await expect.poll(() => textsOf(theirs)).toEqual(['سلام', 'On my way'])
  await expect.poll(quotes).toEqual([[], []])
  await mine.back()
  await mine.find('textbox', 'label.search.enter_user_name').waitFor()
})

journeyAtHome('no tap discards a recording or a half-written edit', async ({ takePhone, services }) => {
  const [mine, theirs] = await openBothSides(takePhone)
  await mine.allowMicrophone()
  await send(mine, 'سلام')
  await mine.tap('label.ok')
  await theirs.see('سلام')
  await send(theirs, 'Hi coach!')
  await mine.see('Hi coach!')

  await mine.find('button', 'chat.record_voice').press('Enter')
  const timer = mine.page.getByRole('timer')
  await timer.waitFor()
  // The recording covers this button.
  expect(await mine.find('button', 'label.attach_media').count()).toBe(0)
  services.services.residents.say(coach.id, 'خبر تازه')
  await mine.page.locator('button:has(+ [role=alert])').tap()
  await mine.find('heading', friend.name).waitFor()
  await mine.find('button', 'chat.record_voice').press('Enter')
  await mine.see('chat.recording_first')
  await mine.tap('label.back')
  await mine.find('heading', athlete.name).waitFor()
  await mine.tap('label.back')
  await mine.tap('chat.keep_recording')
  await timer.filter({ hasText: /^۰۰:(۰[۲-۹]|[۱-۵])/ }).waitFor()
  await mine.tap('label.send')
  await theirs.find('button', 'label.download').waitFor()

  await chooseForMessage(mine, 'سلام', 'chat.edit_message')
  await messageField(mine).fill('سلام آرش')
  await mine.back()
  await mine.tap('label.continue_editing')
  expect(await messageField(mine).inputValue()).toBe('سلام آرش')
  await mine.tap('label.back')
  await mine.find('heading', 'label.unsaved_changes').waitFor()
  await mine.find('button', 'label.save').tap()
  await theirs.see('سلام آرش')
})

journeyAtHome('older messages load without moving a scrolling list', async ({ takePhone, services }) => {
  const people = services.services.residents.fillInbox(coach.id, { people: 6, messages: 360 })
  const phone = await takePhone({ of: coach })
  await phone.open()
  await phone.tap('label.chats')
  for (const [index, id] of people.entries()) {
    const pause = 22 + 5 * index
    await phone.page.locator(`[data-peer="${id}"]`).tap()
    const list = phone.page.getByRole('log')
    await list.getByRole('article').first().waitFor()
    await phone.settle()
    await swipe(phone, { x: 200, y: 400 }, { x: 200, y: 600 }, pause)
    await phone.settle()
    // The browser could take this swipe for "back".
    await swipe(phone, { x: 60, y: 500 }, { x: 340, y: 500 })
    await phone.settle()
    expect(await list.evaluate((view) => -view.scrollTop)).toBeLessThan(700)
    await phone.back()
  }
})
