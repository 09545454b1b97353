/*
 * Leads to the library of movements, to a single movement with its attachments, and to the forms
 * for changing and adding one. Unusual states come from faults ordered at the service: an empty or
 * failed list, and an upload slow enough to be pictured. Faults are ordered before the step that
 * sends the request.
 */
import { coach } from '../../local_services/people/first_people'
import { openMovements } from '../phone/open_movements'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function movements(phone: Phone) {
  await signIn(phone, coach)
  await openMovements(phone)
  await phone.see('پرس سینه هالتر')
}

async function openMovement(phone: Phone) {
  await movements(phone)
  await phone.page
    .getByRole('button', { name: /پرس سینه هالتر/ })
    .first()
    .tap()
  await phone.find('button', 'workout.movement.attachment_actions').first().waitFor()
}

/** Opens the library while the service gives this answer for its categories. */
const answering = (answer: { status: number; body?: unknown }) => async (phone: Phone) => {
  // Only the status 500 is announced as an expected error. Without this the picture would count as
  // failed, although the error is wanted.
  if (answer.status === 500) phone.expectError('/movement-categories')
  await signIn(phone, coach)
  const { faults } = phone.services
  // Given up to nine times, so that a repeated request gets the same answer as the first.
  faults.order({ method: 'GET', path: '*/movement-categories', times: 9, answer })
  await openMovements(phone)
}

export const screens: Screens = {
  movements,
  movements_search: async (phone) => {
    await movements(phone)
    await phone.page.getByRole('textbox').fill('پلانک')
    await phone.see('workout.movement.no_results')
  },
  movements_none: answering({ status: 200, body: [] }),
  movements_failed: answering({ status: 500 }),
  movement_open: openMovement,
  movement_picture: async (phone) => {
    await openMovement(phone)
    await phone.tap('label.download')
    // The name has to begin with the word for an image and a space, so a button with that word
    // alone does not match.
    await phone.page.getByRole('button', { name: new RegExp(`^${phone.words('label.image')} `) }).tap()
    await phone.find('img', 'label.image').last().waitFor()
  },
  movement_upload: async (phone) => {
    await openMovement(phone)
    const { faults } = phone.services
    // At 5000 bytes per second a picture of 50,000 bytes takes ten seconds, which leaves time to
    // see the upload under way.
    faults.order({ method: 'PUT', path: '*/parts/*', bytesPerSecond: 5000 })
    await phone.tap('workout.movement.add_attachment')
    // A screenshot serves as the file, so a real JPEG is uploaded without keeping one in the
    // repository.
    const buffer = await phone.page.screenshot({ type: 'jpeg' })
    // Begins to wait before the tap and is awaited after it. Otherwise the event could pass
    // unnoticed.
    const choosing = phone.page.waitForEvent('filechooser')
    await phone.tap('workout.movement.add_image')
    await (await choosing).setFiles({ name: 'IMG_0042.jpg', mimeType: 'image/jpeg', buffer })
    await phone.see('label.media_stage_uploading')
  },
  movement_rename: async (phone) => {
    await movements(phone)
    await phone.find('button', 'workout.builder.actions').first().tap()
    await phone.tap('workout.program.edit', 'menuitem')
    await phone.see('workout.movement.apply_everywhere')
  },
  movement_new: async (phone) => {
    await movements(phone)
    await phone.tap('workout.movement.create')
    // The name of an existing movement, written with two spaces and an Arabic yeh, so that only a
    // comparison that evens out spelling finds them equal.
    await phone.write('پرس  سينه هالتر', 'workout.movement.name')
    await phone.tap('label.save')
  },
}
