import { expect } from 'vitest'
import { coach } from '../../local_services/people/first_people'
import { film } from '../phone/film'
import { holdAnswer } from '../phone/hold_answer'
import { firstCard } from '../phone/open_coaching'
import { openMovements } from '../phone/open_movements'
import type { Phone } from '../phone/phone'
import { journeyAtHome } from './journey'

const card = (phone: Phone, state = '') =>
  phone.page.getByRole('button', { name: new RegExp(`Farmer walk.*${state}`) }).first()

async function createNamed(
  phone: Phone,
  name: string,
  field: 'workout.movement.name' | 'workout.movement.category_name',
) {
  await phone.write(name, field)
  await phone.tap('label.save')
}

journeyAtHome(
  'a coach adds a movement with a video, whose upload is interrupted, and plays it without a network',
  async ({ takePhone, services }) => {
    const { faults, received } = services.services
    const phone = await takePhone({ of: coach })
    await phone.open()
    await openMovements(phone)
    await phone.tap('workout.movement.add_category')
    await createNamed(phone, 'Grip', 'workout.movement.category_name')
    await phone.see('workout.movement.create_first')
    await phone.find('button', 'workout.movement.create').last().tap()
    await createNamed(phone, 'Farmer walk', 'workout.movement.name')

    const buffer = await film(phone)
    // The first upload is the thumbnail, which succeeds. The second one is the video, which gets no answer.
    faults.order({ method: 'PUT', path: '*/parts/*' })
    faults.order({ method: 'PUT', path: '*/parts/*', answer: 'silent' })
    await card(phone).tap()
    await phone.tap('workout.movement.add_attachment')
    const choosing = phone.page.waitForEvent('filechooser')
    await phone.tap('workout.movement.add_video')
    await (await choosing).setFiles({ name: 'walk.webm', mimeType: 'video/webm', buffer })
    await card(phone, phone.words('workout.media.phase.uploading')).waitFor()
    await expect.poll(() => received.find('PUT', '*/parts/*')).toHaveLength(2)

    await phone.restart()
    await openMovements(phone)
    await phone.page.getByRole('button', { name: /Grip/ }).tap()
    await card(phone, phone.words('workout.media.phase.paused')).tap()
    faults.order({ method: 'PUT', path: '*/parts/*', answer: 'refused' })
    phone.expectError('/file/api/parts/')
    await phone.tap('label.try_again')
    await card(phone, phone.words('workout.media.phase.failed')).waitFor()
    await phone.tap('label.try_again')
    const play = phone.page.getByRole('button', { name: /walk\.webm/ })
    await play.waitFor()

    await phone.goOffline()
    await play.tap()
    const time = () => phone.page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
    await expect.poll(time).toBeGreaterThan(0.3)
    expect(received.find('GET', '*/contents/*')).toEqual([])
  },
)

journeyAtHome('a late answer opens no dialog after the coach has moved on', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  await phone.open()
  await openMovements(phone)
  await firstCard(phone).tap()
  await phone.tap('label.download')
  const picture = phone.page.getByRole('button', { name: new RegExp(`^${phone.words('label.image')} `) })
  await picture.waitFor()

  const answer = await holdAnswer(phone, /usage/)
  await phone.find('button', 'workout.builder.actions').first().tap()
  await phone.tap('workout.program.edit', 'menuitem')
  await picture.tap()
  await answer()
  await phone.back()

  const answerAgain = await holdAnswer(phone, /usage/)
  await phone.find('button', 'workout.builder.actions').first().tap()
  await phone.tap('label.delete', 'menuitem')
  await phone.find('button', 'workout.builder.actions').nth(1).tap()
  await answerAgain()
  await phone.tap('workout.program.edit', 'menuitem')
})
