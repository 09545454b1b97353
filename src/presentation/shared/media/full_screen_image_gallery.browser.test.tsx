import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { FullScreenImageGallery, type GalleryItem } from './full_screen_image_gallery'

const item = (id: number): GalleryItem => ({
  id,
  width: 400,
  height: 300,
  view: <p data-testid="picture">{`picture ${id}`}</p>,
})

let showItems: (ids: readonly number[]) => void = () => {}
const onShown = vi.fn()

function Gallery() {
  const [ids, setIds] = useState<readonly number[]>([3, 2, 1])
  showItems = setIds
  return <FullScreenImageGallery items={ids.map(item)} initialId={2} onShown={onShown} />
}

const scroller = () =>
  [...document.querySelectorAll('div')].find((each) => getComputedStyle(each).scrollSnapType.startsWith('x'))
const turn = (pages: number) => scroller()?.scrollBy({ left: pages * innerWidth, behavior: 'smooth' })
const scaleOf = (id: number) =>
  page.getByText(`picture ${id}`).element().getBoundingClientRect().width / innerWidth

it.each(['en', 'fa'] as const)('lets the user turn pages and zoom in (%s)', async (language) => {
  const navigator = showView(null, language)
  const route = navigator.open(() => <Gallery />)
  const title = (text: string, persian: string) => page.getByText(language === 'fa' ? persian : text)
  await expect.element(title('2 / 3', '۲ / ۳')).toBeVisible()
  await expect.poll(() => scaleOf(2)).toBeCloseTo(1)
  await page.getByText('picture 2').dblClick()
  await expect.poll(() => scaleOf(2)).toBeCloseTo(2)

  turn(language === 'fa' ? -1 : 1)
  await expect.element(title('3 / 3', '۳ / ۳')).toBeVisible()
  await expect.poll(() => onShown.mock.lastCall).toEqual([1])
  await expect.poll(() => scaleOf(2)).toBeCloseTo(1)

  // A picture is added before the others.
  showItems([4, 3, 2, 1])
  await expect.element(title('4 / 4', '۴ / ۴')).toBeVisible()
  await expect.poll(() => page.getByText('picture 1').element().getBoundingClientRect().left).toBeCloseTo(0)

  // The picture in sight is removed.
  showItems([4, 3, 2])
  expect(await route.result).toBeUndefined()
})

/** Swipes down with one finger. */
async function drawDown(distance: number) {
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 200, y: 400 })
  for (let way = 20; way <= distance; way += 20) await touch('touchMove', { x: 200, y: 400 + way })
  await touch('touchEnd')
}

it('closes when a finger pulls the picture away, but only moves a picture that is enlarged', async () => {
  const navigator = showView(null)
  const route = navigator.open(() => <Gallery />)
  await expect.poll(() => scaleOf(2)).toBeCloseTo(1)
  await page.getByText('picture 2').dblClick()
  await expect.poll(() => scaleOf(2)).toBeCloseTo(2)
  await drawDown(200)
  await page.getByText('picture 2').dblClick()
  await expect.poll(() => scaleOf(2)).toBeCloseTo(1)
  expect(navigator.openRoutes).toContain(route)
  await drawDown(200)
  expect(await route.result).toBeUndefined()
})
