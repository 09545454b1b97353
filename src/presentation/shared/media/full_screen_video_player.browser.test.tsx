import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { ActiveVideoSurface } from './active_video_surface'
import { FullScreenVideoPlayer } from './full_screen_video_player'
import { MediaPlayer } from './media_player'

const player = sampleServices.get(MediaPlayer)
const video = { path: 'video', fileKey: null }
const picture = () => document.querySelector('video')

function Bubble() {
  const isLoaded = useCubitState(player, ({ path }) => path === video.path)
  return (
    <ServicesContext value={sampleServices}>
      <button type="button" onClick={() => player.toggle(video)}>
        bubble
      </button>
      <div style={{ position: 'relative', height: 200 }}>
        {isLoaded && <ActiveVideoSurface fit="cover" />}
      </div>
    </ServicesContext>
  )
}

const fullScreen = (isScoped: boolean) => () => (
  <ServicesContext value={sampleServices}>
    <FullScreenVideoPlayer isScoped={isScoped} video={video} title="12:30" />
  </ServicesContext>
)

it('continues a video without a break when it moves to a page of its own, and back', async () => {
  const navigator = showView(<Bubble />)
  await page.getByRole('button', { name: 'bubble' }).click()
  await expect.poll(() => player.state.position).toBeGreaterThan(0)
  const element = picture()
  let pauses = 0
  element?.addEventListener('pause', () => pauses++)
  navigator.push(fullScreen(false))
  await expect.element(page.getByText('12:30')).toBeVisible()
  expect(element?.closest('.page-layer')?.textContent).toContain('12:30')
  navigator.pop()
  await expect.poll(() => picture()?.closest('.page-layer')?.textContent).toBe('bubble')
  expect(picture()).toBe(element)
  expect([pauses, player.state.isPlaying]).toEqual([0, true])
  player.stop()
})

it('pauses the video of a scoped page when it is covered, and stops no other file when it closes', async () => {
  const navigator = showView(<Bubble />)
  await page.getByRole('button', { name: 'bubble' }).click()
  const route = navigator.open(fullScreen(true))
  await expect.poll(() => player.state.position).toBeGreaterThan(0)
  navigator.push(() => <p>above</p>)
  await expect.poll(() => player.state.isPlaying).toBe(false)
  expect(player.state.position).toBeGreaterThan(0)
  void player.play({ path: 'voice', fileKey: null, seconds: 8 })
  navigator.close(route)
  await expect.poll(() => navigator.routes.length).toBe(1)
  expect(player.state.path).toBe('voice')
  player.stop()
})

it('reports a video whose codec the browser does not support, instead of playing only its sound', async () => {
  const failures: string[] = []
  const listening = player.effects.subscribe((path) => failures.push(path))
  void player.play({ path: 'foreign', fileKey: null })
  await expect.poll(() => failures).toEqual(['foreign'])
  expect(player.state.isPlaying).toBe(false)
  listening.unsubscribe()
})
