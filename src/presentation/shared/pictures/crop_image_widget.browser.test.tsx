import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { CropImageWidget, type CropOptions } from './crop_image_widget'

const crop = (navigator: AppNavigator, picture: Blob, options?: CropOptions) =>
  navigator.push<Blob>(() => (
    <ServicesContext value={sampleServices}>
      <CropImageWidget picture={picture} {...options} />
    </ServicesContext>
  ))

/** Four stripes side by side. */
async function draw(width: number, height: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  for (const [index, color] of ['red', 'lime', 'blue', 'white'].entries()) {
    if (context) context.fillStyle = color
    context?.fillRect((index * width) / 4, 0, width / 4, height)
  }
  return canvas.convertToBlob()
}

async function colorsOf(picture: Blob): Promise<{ width: number; height: number; ends: string[] }> {
  const bitmap = await createImageBitmap(picture)
  const { width, height } = bitmap
  const context = new OffscreenCanvas(width, height).getContext('2d')
  context?.drawImage(bitmap, 0, 0)
  const at = (x: number) =>
    [...(context?.getImageData(x, height / 2, 1, 1).data ?? [])].map((each) => (each > 127 ? 1 : 0)).join('')
  return { width, height, ends: [at(8), at(width - 8)] }
}

/** Resolves with the next button that becomes enabled, before it is painted: on slow phones, taps can be that early. */
const nextEnabled = () =>
  new Promise<HTMLButtonElement>((resolve) => {
    const observer = new MutationObserver((changes) => {
      for (const { target } of changes) {
        if (!(target instanceof HTMLButtonElement) || target.disabled) continue
        observer.disconnect()
        resolve(target)
      }
    })
    observer.observe(document.body, { subtree: true, attributeFilter: ['disabled'] })
  })

test('cuts out the part in the frame, in the resolution of the picture, up to 1024 pixels', async () => {
  const navigator = showView('home', 'fa')
  const square = crop(navigator, await draw(4000, 1000), { aspectRatio: 1, circle: true })
  await nextEnabled()
  const frame = document.querySelector('img')?.parentElement
  const drag = (type: string, clientX: number) =>
    frame?.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1, clientX, clientY: 300 }))
  const way = frame?.clientWidth ?? 0
  drag('pointerdown', 100)
  drag('pointermove', 100 + way / 2)
  drag('pointerup', 100 + way / 2)
  await page.getByRole('button', { name: 'تأیید انتخاب' }).click()
  // The second stripe: the picture was dragged by half of the frame, away from its middle.
  expect(await colorsOf((await square) as Blob)).toEqual({
    width: 1000,
    height: 1000,
    ends: ['0101', '0101'],
  })

  const whole = crop(navigator, await draw(2048, 512))
  const confirm = await nextEnabled()
  confirm.click()
  expect(await colorsOf((await whole) as Blob)).toEqual({ width: 1024, height: 256, ends: ['1001', '1111'] })
})

test('refuses a file that is not a picture', async () => {
  const navigator = showView('home')
  expect(await crop(navigator, new Blob(['no picture']))).toBeUndefined()
  await expect.element(page.getByRole('alert')).toBeVisible()
})
