import { expect } from 'vitest'
import { athlete } from '../../local_services/people/first_people'
import { chooseForMessage, messageField, openBothSides, send, textsOf } from '../phone/open_chat'
import { journeyAtHome } from './journey'

journeyAtHome(
  'messages and drafts written without a network survive a restart and are sent later',
  async ({ takePhone }) => {
    const [mine, theirs] = await openBothSides(takePhone)
    await send(theirs, 'Are you there?')
    await mine.see('Are you there?')
    await mine.goOffline()
    await mine.see('gate.wait_for_network')
    await chooseForMessage(mine, 'Are you there?', 'menu.reply')
    await send(mine, 'بله، در راهم')
    await mine.see('بله، در راهم')
    await chooseForMessage(mine, 'Are you there?', 'menu.reply')
    await mine.write('و یک چیز', 'label.message')
    await mine.settle()

    await mine.restart()
    await mine.tap('label.chats')
    await mine.page.getByRole('button', { name: athlete.name }).tap()
    await mine.see('بله، در راهم')
    await expect.poll(() => messageField(mine).inputValue()).toBe('و یک چیز')
    expect(await theirs.page.getByText('بله، در راهم').count()).toBe(0)

    await mine.goOnline()
    await theirs.see('بله، در راهم')
    await mine.tap('label.send')
    await theirs.see('و یک چیز')
    const last = theirs.page.getByRole('article').filter({ hasText: 'و یک چیز' })
    await last.getByText('Are you there?').waitFor()
    expect(await textsOf(mine)).toEqual(await textsOf(theirs))
  },
)

journeyAtHome(
  'messages written after a chat was cleared are cleared only if the user agrees',
  async ({ takePhone }) => {
    const [mine, theirs] = await openBothSides(takePhone)
    await send(mine, 'سلام')
    await mine.tap('label.ok')
    await theirs.see('سلام')
    await send(theirs, 'Old words')
    await mine.see('Old words')
    await mine.goOffline()
    await mine.see('gate.wait_for_network')
    await mine.tap('label.menu')
    await mine.tap('chat.clear_history', 'menuitem')
    await mine.tap('chat.delete_for_everyone', 'checkbox')
    await mine.tap('chat.clear_history')
    await expect.poll(() => textsOf(mine)).toEqual([])
    await send(theirs, 'New words')
    await mine.settle()
    await mine.restart()
    await mine.goOnline()
    await mine.tap('label.chats')
    await mine.see('chat.clear_new_too')
    await mine.find('button', athlete.name, { exact: false }).tap()
    await mine.see('New words')
    await mine.see('chat.written_since_clearing_for_both')
    await expect.poll(() => textsOf(mine)).toEqual(['New words'])
    expect(await textsOf(theirs)).toEqual(['سلام', 'Old words', 'New words'])
    await mine.tap('chat.clear_new')
    await expect.poll(() => textsOf(theirs)).toEqual([])
    expect(await mine.find('button', 'chat.clear_new').count()).toBe(0)
  },
)
