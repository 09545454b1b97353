import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { drawForeignVideo, drawVideo } from '@/platform/media/test/draw_video'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { VideoPreviewPage } from './video_preview_page'

const send = page.getByRole('button', { name: 'Send' })
const handle = (name: string) => page.getByRole('slider', { name })

function open(video: File) {
  const navigator = showView(null)
  return navigator.push(() => (
    <ServicesContext value={sampleServices}>
      <VideoPreviewPage video={video} />
    </ServicesContext>
  ))
}

it('closes with the part that the user has chosen, and refuses one that is too short', async () => {
  const answer = open(new File([await drawVideo(6)], 'beach.mp4', { type: 'video/mp4' }))
  await handle('Start of the chosen part').fill('1.2')
  await handle('End of the chosen part').fill('2.4')
  await expect.element(page.getByText('The video must be at least 3 seconds long')).toBeVisible()
  await expect.element(send).toBeDisabled()
  await handle('End of the chosen part').fill('4.8')

  // The page plays only the chosen part.
  await page.getByRole('button', { name: 'Play video' }).click()
  await expect.element(page.getByRole('button', { name: 'Pause video' })).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Play video' })).toBeVisible()
  expect(document.querySelector('video')?.currentTime).toBeCloseTo(4.8, 0)
  await send.click()
  expect(await answer).toEqual({ start: 1.2, end: 4.8, width: 640, height: 360 })
})

it.each<[what: string, content: () => BlobPart | Promise<BlobPart>]>([
  ['no video', () => 'no video'],
  ['a codec that this browser does not support', () => drawForeignVideo(4)],
])('does not send a file that cannot be opened: %s', async (_, content) => {
  const answer = open(new File([await content()], 'notes.mp4', { type: 'video/mp4' }))
  await expect.element(page.getByText('This video could not be opened')).toBeVisible()
  await expect.element(send).toBeDisabled()
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(await answer).toBeUndefined()
})
