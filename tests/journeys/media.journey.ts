import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { film } from '../phone/film'
import { journeyAtHome } from './journey'

const withFileHost = journeyAtHome.extend({ hasFileHost: [true, { scope: 'file' }] })

withFileHost('a video and a voice message arrive on another phone, and play there', async ({ takePhone }) => {
  const [mine, hers] = await Promise.all([takePhone({ of: coach }), takePhone({ of: athlete })])
  await Promise.all([mine.open(), hers.open(), hers.allowMicrophone()])
  const buffer = await film(mine)
  await mine.tap('label.chats')
  await mine.tap('label.search_people')
  await mine.write('arash', 'label.search.enter_user_name')
  await mine.page.getByRole('button', { name: athlete.name }).tap()
  await mine.page.getByRole('button', { name: mine.words('label.show_messaging_page') }).tap()

  await mine.tap('label.attach_media')
  const choosing = mine.page.waitForEvent('filechooser')
  await mine.tap('label.chat_video')
  await (await choosing).setFiles({ name: 'film.webm', mimeType: 'video/webm', buffer })
  await mine.find('slider', 'label.video_start').fill('0.5')
  await mine.tap('label.send')
  // Closes the notice that the chat request was sent, which appears once the video has arrived.
  await mine.tap('label.ok')

  await hers.tap('label.chats')
  await hers.page.getByRole('button', { name: coach.name }).first().tap()
  await hers.tap('label.download')
  await hers.tap('media.video.play')
  const video = hers.page.locator('video')
  const player = () =>
    video.evaluate(({ currentSrc, currentTime }: HTMLVideoElement) => ({ currentSrc, currentTime }))
  await expect.poll(async () => (await player()).currentTime).toBeGreaterThan(0.5)
  // The player gets the video from the service worker, which decrypts it piece by piece.
  expect((await player()).currentSrc).toContain('/opened-media/')

  await hers.find('button', 'chat.record_voice').hover()
  await hers.page.mouse.down()
  // Waits for at least 4 seconds on the timer: a busy machine opens the microphone late, and its timer can skip
  // seconds.
  await hers.page
    .locator('[role=timer]')
    .filter({ hasText: /^۰۰:(۰[۴-۹]|[۱-۵])/ })
    .waitFor()
  await hers.page.mouse.up()
  await mine.tap('label.download')
  await mine.tap('label.play_voice')
  await mine.find('button', 'label.pause').waitFor()
})
