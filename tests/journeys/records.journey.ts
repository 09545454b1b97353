import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { choosePicture } from '../phone/choose_picture'
import { openRecords } from '../phone/open_records'
import { journeyAtHome } from './journey'

const weight = 'وزن (کیلوگرم)'

journeyAtHome('the coach sees measurements, photo counts and the chart', async ({ takePhone, services }) => {
  const phone = await takePhone({ of: athlete })
  await phone.open()
  await openRecords(phone, 'measurements')
  const addPhoto = async () => {
    await phone.find('button', 'workout.measurements.media.add_attachment').first().tap()
    await choosePicture(phone, 'workout.measurements.media.add_image')
  }
  const records = phone.page.locator('button[aria-expanded]')
  await records.first().tap()
  // The upload of this photo still runs while the next measurement is saved.
  services.services.faults.order({ method: 'PUT', path: '*/parts/*', delay: 3000 })
  await addPhoto()
  await phone.tap('workout.measurements.add')
  await phone.write('۷۷٫۴', weight)
  await phone.tap('label.save')
  await phone.see('۷۷٫۴ کیلوگرم · رسانه: ۰')
  await addPhoto()
  await phone.see('۷۷٫۴ کیلوگرم · رسانه: ۱')
  await records.nth(1).getByText('رسانه: ۱').waitFor()
  expect(await phone.find('img', 'workout.movement.primary_attachment').count()).toBe(0)

  const other = await takePhone({ of: coach })
  await other.open()
  await openRecords(other, 'measurements', 'dashboard.athletes_menu')
  await other.tap('workout.assign.athlete')
  await other.page.getByRole('button', { name: athlete.name }).tap()
  await other.see('۷۷٫۴ کیلوگرم · رسانه: ۱')

  for (const each of [phone, other]) {
    await each.tap('workout.progress.title')
    await each.page.getByRole('slider', { name: each.words('workout.progress.title') }).waitFor()
    await each.page.getByRole('status').getByText('۷۷٫۴ کیلوگرم').waitFor()
  }

  await phone.tap('workout.member.history')
  await phone.find('button', 'workout.measurements.delete').first().tap()
  await phone.tap('label.delete')
  await phone.page.getByText('۷۷٫۴ کیلوگرم · رسانه: ۱').waitFor({ state: 'detached' })
})

journeyAtHome('an athlete records a lifted weight', async ({ takePhone }) => {
  const phone = await takePhone({ of: athlete })
  await phone.open()
  await openRecords(phone, 'one_rep_max')
  await phone.find('button', 'workout.one_rep_max.add').first().tap()
  await phone.write('0', 'workout.one_rep_max.kilograms')
  await phone.tap('label.save')
  await phone.see('workout.one_rep_max.invalid')
  await phone.write('۱۳۲٫۵', 'workout.one_rep_max.kilograms')
  await phone.tap('label.save')
  await phone.see('۱۳۲٫۵ کیلوگرم')
  await phone.find('button', 'workout.member.history').first().tap()
  await phone.page.getByRole('dialog').getByText('۱۳۲٫۵ کیلوگرم').waitFor()
})
