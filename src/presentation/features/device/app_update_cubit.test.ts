import { BehaviorSubject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { AppVersionInfo } from '@/domain/device/app_release'
import { unknownDevice } from '@/domain/device/device_snapshot'
import { AppUpdateCubit, shownUpdate } from './app_update_cubit'

const installed = { versionName: '1.0.0', versionCode: 1, packageName: 'app', flavor: 'production' }
const release = (versionCode: number, minSupportedVersionCode = 1): AppVersionInfo => ({
  versionName: `${versionCode}.0.0`,
  versionCode,
  minSupportedVersionCode,
  downloadUrl: 'javascript:alert(1)',
  releaseNotes: {},
})

const isReady$ = new BehaviorSubject(false)
const files = { isReady$, find: vi.fn(async () => isReady$.value), apply: vi.fn() }
const getLatestRelease = vi.fn()
const open = vi.fn(async () => true)

function start() {
  return new AppUpdateCubit({
    releases: { getLatestRelease },
    application: { load: async () => installed },
    device: { current: unknownDevice, load: async () => unknownDevice },
    files,
    links: { open },
    time: { now: () => Date.now() },
  })
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  isReady$.next(false)
})
afterEach(() => void vi.useRealTimers())

it('checks for an update at the start, then at most once an hour, and after a failure at most once a minute', async () => {
  getLatestRelease.mockResolvedValueOnce(failed(new NetworkFailure())).mockResolvedValue(success(release(1)))
  const cubit = start()
  const asked: number[] = []
  await cubit.check({ isStart: true })
  for (const minutes of [0.5, 1, 30, 31]) {
    await vi.advanceTimersByTimeAsync(minutes * 60_000)
    await cubit.check()
    asked.push(getLatestRelease.mock.calls.length)
  }
  expect(asked).toEqual([1, 2, 2, 3])
  cubit.close()
})

it('an update that was put off comes back with the next version, or when its notification is tapped', async () => {
  getLatestRelease.mockResolvedValueOnce(success(release(2))).mockResolvedValueOnce(success(release(2)))
  const cubit = start()
  const shown = []
  for (const version of [2, 2, 3]) {
    getLatestRelease.mockResolvedValue(success(release(version)))
    await cubit.check({ isStart: true })
    shown.push(shownUpdate(cubit.state))
    cubit.dismiss()
  }
  expect(shown).toEqual(['flexible', null, 'flexible'])
  await cubit.offer()
  expect(shownUpdate(cubit.state)).toBe('flexible')
  cubit.close()
})

it('forces an update only once its files are stored, and never opens a download link that is not HTTPS', async () => {
  getLatestRelease.mockResolvedValue(success(release(3, 2)))
  const cubit = start()
  await cubit.check({ isStart: true })
  expect(shownUpdate(cubit.state)).toBe('flexible')
  await cubit.update()
  expect(cubit.state).toMatchObject({ failureKey: 'label.update_not_here_yet', isUpdating: false })
  expect(open).not.toHaveBeenCalled()
  cubit.dismiss()
  expect(shownUpdate(cubit.state)).toBeNull()

  files.find.mockClear()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(files.find).toHaveBeenCalledTimes(2)
  isReady$.next(true)
  expect(shownUpdate(cubit.state)).toBe('forced')
  await cubit.update()
  expect(files.apply).toHaveBeenCalledOnce()
  cubit.close()
})
