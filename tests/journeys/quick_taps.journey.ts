import type { Locator } from 'playwright-core'
import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { bodybuilding } from '../../local_services/people/sports'
import { TestClient } from '../../local_services/test_client'
import { openBothSides, send, textsOf } from '../phone/open_chat'
import { tapTile } from '../phone/open_security'
import { openRequests, openSportsProfile } from '../phone/open_sports_profile'
import { beginSession, openProgram } from '../phone/open_training'
import type { Phone } from '../phone/phone'
import type { ServedClient } from '../phone/serve_client'
import { journeyAtHome } from './journey'

/** A finger that knows where it goes, and does not look whether something else has come there. */
async function aimAt({ page }: Phone, target: Locator) {
  // Once it has come to rest.
  await target.tap({ trial: true })
  const box = await target.boundingBox()
  return () =>
    page.touchscreen.tap((box?.x ?? 0) + (box?.width ?? 0) / 2, (box?.y ?? 0) + (box?.height ?? 0) / 2)
}

const pass = (milliseconds: number) => new Promise((passed) => setTimeout(passed, milliseconds))

journeyAtHome('a short text goes as soon as it is written', async ({ takePhone }) => {
  const [mine, theirs] = await openBothSides(takePhone)
  await send(theirs, 'Hi coach!')
  await theirs.tap('label.ok')
  await mine.see('Hi coach!')
  await mine.find('textbox', 'label.message').tap()
  const sendAtOnce = await aimAt(mine, mine.find('button', 'chat.record_voice'))
  for (const text of ['ok', '👍', 'باشه']) {
    await mine.page.keyboard.insertText(text)
    await sendAtOnce()
    await pass(300)
  }
  await expect.poll(() => textsOf(mine)).toEqual(['Hi coach!', 'ok', '👍', 'باشه'])
})

/** Three more athletes would like to train with the coach. */
async function askCoach(services: ServedClient) {
  const someone = new TestClient(services)
  await someone.verify(athlete.mobile)
  // From the first search on there are other people.
  await someone.request('GET', '/search/api/search/users?limit=1')
  for (const index of [1, 2, 4]) {
    const client = new TestClient(services)
    await client.verify(`+98935${1_000_000 + index}`)
    const wish = { targetUserId: coach.id, categoryId: bodybuilding.id, targetRole: 'mentor', message: null }
    await client.request('POST', '/fitness/api/v1/sports/relationship-requests', wish)
  }
}

journeyAtHome('who accepts one after the other accepts whom they aim at', async ({ takePhone, services }) => {
  await askCoach(services)
  const phone = await takePhone({ of: coach })
  await phone.open()
  await openRequests(phone)
  const accept = phone.find('button', 'label.accept')
  await expect.poll(() => accept.count()).toBe(4)
  const names = phone.page.getByRole('main').locator('.MuiTypography-titleSmall')
  await phone.settle()
  const [, , , last = ''] = await names.allTextContents()
  const taps = [0, 1, 2].map((place) => aimAt(phone, accept.nth(place)))
  for (const tap of await Promise.all(taps)) {
    await tap()
    await pass(500)
  }
  await expect.poll(() => names.allTextContents()).toEqual([last])
})

journeyAtHome(
  'two taps neither skip a question nor take back what the first one did',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openSportsProfile(phone)
    await tapTile(phone, coach.name)
    const question = phone.find('heading', 'label.confirm_action')
    for (const pause of [100, 300, 450]) {
      const end = await aimAt(phone, phone.find('button', 'label.end_relationship'))
      await end()
      await pass(pause)
      await end()
      await question.waitFor()
      await phone.back()
      await question.waitFor({ state: 'hidden' })
    }
    await phone.tap('label.end_relationship')
    await phone.tap('label.end_relationship')
    const ask = await aimAt(phone, phone.find('button', 'label.send_coaching_request'))
    for (const pause of [300, 300, 300]) {
      await ask()
      await pass(pause)
    }
    await phone.find('button', 'label.cancel').waitFor()
    await pass(500)
    expect(await question.count()).toBe(0)
  },
)

journeyAtHome(
  'two taps a second go through a workout, a double tap does one thing',
  async ({ takePhone, services }) => {
    const { name } = services.services.training.grow({ weeks: 1, sessionsPerWeek: 1, rows: 2, rounds: 2 })
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openProgram(phone, name)
    await beginSession(phone)
    const goOn = await aimAt(phone, phone.find('button', 'workout.execution.start_group'))
    // The group, two movements, the rest, and both movements again.
    for (const pause of [100, 400, 500, 500, 500, 500, 500]) {
      await goOn()
      await pass(pause)
    }
    await phone.see('workout.guided.all_done')
    expect(await phone.page.getByRole('dialog').count()).toBe(0)
  },
)
