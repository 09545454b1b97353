import { expect } from 'vitest'
import { athlete } from '../../local_services/people/first_people'
import { chooseForMessage, messageField, openBothSides, send, textsOf } from '../phone/open_chat'
import { journeyAtHome } from './journey'

journeyAtHome(
  'what is written without a network survives a restart and goes later',
  async ({ takePhone }) => {
    const [mine, theirs] = await openBothSides(takePhone)
    await send(theirs, 'Are you there?')
    await mine.see('Are you there?')
    await mine.page.context().setOffline(true)
    await mine.see('gate.wait_for_network')
    await chooseForMessage(mine, 'Are you there?', 'menu.reply')
    await send(mine, 'بله، در راهم')
    await mine.see('بله، در راهم')
    await mine.write('و یک چیز', 'label.message')
    await mine.settle()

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
