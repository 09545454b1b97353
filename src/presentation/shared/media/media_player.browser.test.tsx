/*
 * Runs the media player in a real browser, partly through the voice widgets and partly on its own.
 * The first three tests share the player of the sample services, so each has to leave it with
 * nothing loaded. The last two build their own player with a substitute for the file URLs, which
 * lets them decide when a file opens or that it never does. Playback takes real time, so most
 * expectations poll the player's state instead of reading it once.
 */
import type { ReactNode } from 'react'
import { expect, it, onTestFinished, vi } from 'vitest'
import { page } from 'vitest/browser'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { ActiveVideoSurface } from './active_video_surface'
import { AudioPlayerWidget } from './audio_player_widget'
import { MediaPlayer } from './media_player'

const player = sampleServices.get(MediaPlayer)

/**
 * Shows three voices, each in a region named after its path, because the buttons have the same
 * names in all of them. Returns locators, which look the elements up again at each use, so they
 * survive the change between play and pause.
 */
function showVoices(others?: ReactNode) {
  showView(
    <ServicesContext value={sampleServices}>
      {['voice one', 'voice two', 'damaged voice'].map((path) => (
        <section key={path} aria-label={path}>
          <AudioPlayerWidget path={path} fileKey={null} seconds={8} />
        </section>
      ))}
      {others}
    </ServicesContext>,
  )
  const of = (path: string) => {
    const section = page.getByRole('region', { name: path })
    return {
      play: section.getByRole('button', { name: 'Play voice message' }),
      pause: section.getByRole('button', { name: 'Pause' }),
      place: section.getByRole('slider'),
    }
  }
  return { one: of('voice one'), two: of('voice two'), damaged: of('damaged voice') }
}

it('plays one voice at a time, from the position that the user has chosen', async () => {
  const { one, two } = showVoices()
  await one.play.click()
  await expect.element(one.pause).toBeVisible()
  await two.play.click()
  await expect.element(two.pause).toBeVisible()
  await expect.element(one.play).toBeVisible()
  // The player keeps the length between the 8 seconds given to the widget and 9, so exactly 8
  // means that the file itself reports no more than 8 or no finite length.
  await expect.poll(() => player.state).toMatchObject({ path: 'voice two', isWaiting: false, duration: 8 })
  await two.pause.click()
  // One pixel from the slider's left edge is close to the beginning but need not be exactly 0,
  // hence the comparison with 1.
  await two.place.click({ position: { x: 1, y: 20 } })
  expect(player.state.position).toBeLessThan(1)
  // Leaves only about half a second to play, so that the end is reached quickly.
  await two.place.fill('7.5')
  expect(player.state.position).toBe(7.5)
  await two.play.click()
  // The voice plays to its end, stops there and can be played again.
  await expect.poll(() => player.state).toMatchObject({ isPlaying: false, position: 8 })
  // Playing media that has ended starts again from the beginning, so the position drops below 8.
  await two.play.click()
  await expect.poll(() => player.state.position).toBeLessThan(8)
  player.stop()
})

/** Shows the video while it is the loaded file, as a conversation does. */
function VideoInItsPlace() {
  // Turns false as soon as a voice is loaded, which removes the surface while that voice is
  // starting. This is the moment the next test is about.
  const isLoaded = useCubitState(player, ({ path }) => path === 'video')
  return (
    <div style={{ position: 'relative', height: 100 }}>{isLoaded && <ActiveVideoSurface fit="cover" />}</div>
  )
}

it('continues a voice when the picture of the previous video leaves the page', async () => {
  const { one } = showVoices(<VideoInItsPlace />)
  await player.play({ path: 'video', fileKey: null })
  await expect.poll(() => player.state.position).toBeGreaterThan(0)
  await one.play.click()
  await expect.poll(() => player.state).toMatchObject({ path: 'voice one', isWaiting: false })
  // A position beyond 0.3 shows that the voice really goes on, and not merely that it was started
  // before the picture left.
  await expect.poll(() => player.state.position).toBeGreaterThan(0.3)
  // The voice's element is a video element too, but it is never put into the document, so null
  // proves that the other one has gone.
  expect([player.state.isPlaying, document.querySelector('video')]).toEqual([true, null])
  player.stop()
})

it('reports a file that cannot be played, and plays nothing after that', async () => {
  const { one, damaged } = showVoices()
  await one.play.click()
  await expect.poll(() => player.state.duration).toBe(8)
  await damaged.play.click()
  await expect.element(page.getByText('This file is damaged and cannot be opened')).toBeVisible()
  // The first voice does not resume either: it was unloaded when the damaged one was requested.
  expect(player.state).toMatchObject({ path: null, isPlaying: false })
  await expect.element(damaged.play).toBeVisible()
})

// Each call of play reaches hold before it first waits, so both openings are registered at once.
// Requesting "quick" releases "slow" although its URL is still pending, and when that URL arrives,
// the player drops it because its file is no longer the current one. So held goes from "slow" to
// empty to "quick".
it('plays the file that was requested last, whichever file opens first', async () => {
  const openings = new Map<string, (url: string) => void>()
  const held: string[] = []
  const late = new MediaPlayer({
    hold: (path) => {
      held.push(path)
      return new Promise((resolve) => openings.set(path, resolve))
    },
    release: (path) => void held.splice(held.indexOf(path), 1),
  })
  const url = 'data:audio/wav;base64,UklGRiQAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQAAAAA='
  void late.play({ path: 'slow', fileKey: null })
  void late.play({ path: 'quick', fileKey: null })
  openings.get('quick')?.(url)
  openings.get('slow')?.(url)
  await expect.poll(() => late.state.isWaiting).toBe(true)
  expect(late.state.path).toBe('quick')
  expect(held).toEqual(['quick'])
  late.stop()
  expect(held).toEqual([])
})

it('gives up a file that does not open in time', async () => {
  const silent = new MediaPlayer({ hold: async () => 'blob:nothing', release: () => {} })
  const failed: string[] = []
  silent.effects.subscribe((path) => failed.push(path))
  // The timers must be replaced before play is called, because play sets its deadline with the
  // setTimeout that it finds then.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // The file never begins to load, as if a server did not answer.
  vi.spyOn(HTMLMediaElement.prototype, 'src', 'set').mockImplementation(() => {})
  // The deadline only fails a file whose element is not paused.
  vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get').mockReturnValue(false)
  // The prototype is shared by every media element on the page, so it is restored even if an
  // expectation fails.
  onTestFinished(() => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  })
  await silent.play({ path: 'video', fileKey: null })
  // 19 seconds are within the player's limit of 20; the further second below reaches it.
  vi.advanceTimersByTime(19_000)
  expect(silent.state.isWaiting).toBe(true)
  vi.advanceTimersByTime(1_000)
  expect([failed, silent.state.path]).toEqual([['video'], null])
})
