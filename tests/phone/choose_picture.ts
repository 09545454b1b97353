import type { Phone, Words } from './phone'

/** Taps the button, and chooses a screenshot of the page as the picture. */
export async function choosePicture(phone: Phone, button: Words) {
  const buffer = await phone.page.screenshot({ type: 'jpeg' })
  const choosing = phone.page.waitForEvent('filechooser')
  await phone.tap(button)
  await (await choosing).setFiles({ name: 'IMG_0042.jpg', mimeType: 'image/jpeg', buffer })
}
