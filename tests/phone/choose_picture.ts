import type { Phone, Words } from './phone'

/** Answers the button's question for a picture with one of the screen. */
export async function choosePicture(phone: Phone, button: Words) {
  const buffer = await phone.page.screenshot({ type: 'jpeg' })
  const choosing = phone.page.waitForEvent('filechooser')
  await phone.tap(button)
  await (await choosing).setFiles({ name: 'IMG_0042.jpg', mimeType: 'image/jpeg', buffer })
}
