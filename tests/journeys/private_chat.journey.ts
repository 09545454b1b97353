import { expect } from 'vitest'
import { chooseForMessage, messageField, openBothSides, send, textsOf } from '../phone/open_chat'
import { journeyAtHome } from './journey'

journeyAtHome('two people write at once, answer, edit and delete', async ({ takePhone }) => {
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
  const quotes = () =>
    Promise.all([mine, theirs].map(({ page }) => page.locator('.quote .words').allTextContents()))
  await expect.poll(quotes).toEqual([['سلام آرش جان!'], ['سلام آرش جان!']])
  expect(await messageField(mine).inputValue()).toBe('یک لحظه')

  await chooseForMessage(theirs, 'Hi coach!', 'menu.delete')
  await theirs.tap('chat.delete_for_everyone', 'checkbox')
  await theirs.tap('label.yes')
  await expect.poll(() => textsOf(mine)).toEqual(['سلام', 'سلام آرش جان!', 'On my way'])

  await chooseForMessage(mine, 'سلام آرش جان!', 'menu.delete')
  await mine.tap('chat.delete_for_everyone', 'checkbox')
  await mine.tap('label.yes')
  await expect.poll(() => textsOf(theirs)).toEqual(['سلام', 'On my way'])
  await expect.poll(quotes).toEqual([[], []])
  await mine.back()
  await mine.find('textbox', 'label.search.enter_user_name').waitFor()
})
