import type { Locator } from 'playwright-core'
import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { bodybuilding } from '../../local_services/people/sports'
import { TestClient } from '../../local_services/test_client'
import { messageField, openBothSides, send, textsOf } from '../phone/open_chat'
import { tapTile } from '../phone/open_security'
import { openRequests, openSportsProfile } from '../phone/open_sports_profile'
import { beginSession, openProgram } from '../phone/open_training'
import type { Phone } from '../phone/phone'
import type { ServedClient } from '../phone/serve_client'
import { journeyAtHome } from './journey'

async function centreOf(target: Locator) {
  // Waits until the element has stopped moving.
  await target.tap({ trial: true })
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {}
  return [x + width / 2, y + height / 2] as const
}

/**
 * Taps the places of the targets one after the other, and then the last place again and again, whatever is there by
 * then. After each tap it waits for the given milliseconds, or until the services have answered. The page measures the
 * time itself, so that a busy machine slows the taps down as much as the page.
 */
async function tapOn({ page }: Phone, pauses: (number | 'answer')[], ...targets: Locator[]) {
  const places: (readonly [x: number, y: number])[] = []
  for (const target of targets) places.push(await centreOf(target))
  const taps = pauses.map((pause, index) => ({ pause, place: places[index] ?? places.at(-1) ?? [0, 0] }))
  await page.evaluate(async (taps) => {
    // Marks the taps as touches. Otherwise they would count as the clicks of a screen reader.
    const sourceCapabilities = new InputDeviceCapabilities({ firesTouchEvents: true })
    const isAnswered = () => !document.querySelector('[role=progressbar]:not([inert] *)')
    for (const { pause, place } of taps) {
      const [clientX = 0, clientY = 0] = place
      const tap = { clientX, clientY, detail: 1, isPrimary: true, bubbles: true, cancelable: true }
      const finger = { ...tap, sourceCapabilities }
      const met = document.elementFromPoint(clientX, clientY)
      for (const name of ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click'])
        met?.dispatchEvent(new PointerEvent(name, finger))
      do await new Promise((passed) => setTimeout(passed, pause === 'answer' ? 16 : pause))
      while (pause === 'answer' && !isAnswered())
    }
  }, taps)
}

journeyAtHome('a short text can be sent as soon as it is written', async ({ takePhone }) => {
  const [mine, theirs] = await openBothSides(takePhone)
  await send(theirs, 'Hi coach!')
  await theirs.tap('label.ok')
  await mine.see('Hi coach!')
  await mine.find('textbox', 'label.message').tap()
  const button = await centreOf(mine.find('button', 'chat.record_voice'))
  for (const text of ['ok', '👍', 'باشه']) {
    await mine.page.keyboard.insertText(text)
    await mine.page.touchscreen.tap(...button)
    await expect.poll(() => messageField(mine).inputValue()).toBe('')
  }
  await expect.poll(() => textsOf(mine)).toEqual(['Hi coach!', 'ok', '👍', 'باشه'])
})

/** Lets three more athletes ask the coach to train them. */
async function askCoach(services: ServedClient) {
  const someone = new TestClient(services)
  await someone.verify(athlete.mobile)
  // The first search creates the other people.
  await someone.request('GET', '/search/api/search/users?limit=1')
  for (const index of [1, 2, 4]) {
    const client = new TestClient(services)
    await client.verify(`+98935${1_000_000 + index}`)
    const wish = { targetUserId: coach.id, categoryId: bodybuilding.id, targetRole: 'mentor', message: null }
    await client.request('POST', '/fitness/api/v1/sports/relationship-requests', wish)
  }
}

journeyAtHome('quick taps accept the requests at which they were aimed', async ({ takePhone, services }) => {
  await askCoach(services)
  const phone = await takePhone({ of: coach })
  await phone.open()
  await openRequests(phone)
  const accept = phone.find('button', 'label.accept')
  await expect.poll(() => accept.count()).toBe(4)
  const names = phone.page.getByRole('main').locator('.MuiTypography-titleSmall')
  await phone.settle()
  const [, , , last = ''] = await names.allTextContents()
  await tapOn(phone, ['answer', 'answer', 'answer'], accept.nth(0), accept.nth(1), accept.nth(2))
  await expect.poll(() => names.allTextContents()).toEqual([last])
})

journeyAtHome(
  'a second quick tap neither answers a question nor undoes what the first one did',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openSportsProfile(phone)
    await tapTile(phone, coach.name)
    const question = phone.find('heading', 'label.confirm_action')
    for (const pause of [100, 300, 450]) {
      await tapOn(phone, [pause, 0], phone.find('button', 'label.end_relationship'))
      await question.waitFor()
      await phone.back()
      await question.waitFor({ state: 'hidden' })
    }
    await phone.tap('label.end_relationship')
    await phone.tap('label.end_relationship')
    await tapOn(phone, [300, 300, 500], phone.find('button', 'label.send_coaching_request'))
    await phone.find('button', 'label.cancel').waitFor()
    expect(await question.count()).toBe(0)
  },
)

journeyAtHome(
  'two taps a second lead through a workout, but a double tap counts as one',
  async ({ takePhone, services }) => {
    const { name } = services.services.training.grow({ weeks: 1, sessionsPerWeek: 1, rows: 2, rounds: 2 })
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openProgram(phone, name)
    await beginSession(phone)
    // Begins the group, confirms two movements, skips the rest, and confirms both again. The second tap comes too soon
    // to count.
    const begin = phone.find('button', 'workout.execution.start_group')
    await tapOn(phone, [100, 400, 500, 500, 500, 500, 500], begin)
    await phone.see('workout.guided.all_done')
    expect(await phone.page.getByRole('dialog').count()).toBe(0)
  },
)
