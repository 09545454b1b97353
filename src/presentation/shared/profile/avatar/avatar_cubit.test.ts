import { Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ProfileImageRequest } from '@/application/profile/get_profile_image_use_case'
import {
  type Failure,
  NetworkFailure,
  ServerFailure,
  StorageFailure,
  UnknownFailure,
  ValidationFailure,
} from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { AvatarCubit, avatarKey } from './avatar_cubit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const photoOf = (userId: string) => ({ userId, fileId: 'photo', size: 128 })

function createCubit({ stored = [] as string[] } = {}) {
  const connectivity = new Subject<boolean>()
  let failure: Failure | null = null
  const asked: string[] = []
  const images = {
    findStored: async ({ userId }: ProfileImageRequest) => (stored.includes(userId) ? `old/${userId}` : null),
    call: async ({ userId }: ProfileImageRequest) => {
      asked.push(userId)
      return failure ? failed(failure) : success(`new/${userId}`)
    },
  }
  const cubit = new AvatarCubit(images, { onConnectivityChanged: connectivity })
  const setOnline = (isOnline: boolean) => {
    failure = isOnline ? null : new NetworkFailure()
    connectivity.next(isOnline)
  }
  return {
    cubit,
    asked,
    setOnline,
    failWith: (reason: Failure | null) => {
      failure = reason
    },
    shown: (photo: ProfileImageRequest) => cubit.state.imageCache.get(avatarKey(photo)),
  }
}

it('fetches photos when scrolling pauses, and only those that are still shown and not up to date', async () => {
  const { cubit, asked, shown } = createCubit({ stored: ['0', '9'] })
  const people = Array.from({ length: 10 }, (_, index) => photoOf(String(index)))
  for (const [index, photo] of people.entries()) {
    cubit.show(photo)
    await vi.advanceTimersByTimeAsync(50)
    if (index < 8) cubit.leave(photo)
  }
  expect(people.map(shown).filter(Boolean)).toEqual(['old/0', 'old/9'])
  await vi.advanceTimersByTimeAsync(50)
  expect(asked).toEqual(['8', '9'])

  for (const photo of people) cubit.show(photo)
  await vi.advanceTimersByTimeAsync(100)
  expect(asked).toHaveLength(10)
  expect(people.map(shown)).toEqual(people.map(({ userId }) => `new/${userId}`))
})

it('fetches photos that failed and are still shown, once the network is back', async () => {
  const { cubit, setOnline, shown } = createCubit()
  const [seen, left] = [photoOf('seen'), photoOf('left')]
  setOnline(false)
  cubit.show(seen)
  cubit.show(left)
  await vi.advanceTimersByTimeAsync(100)
  cubit.leave(left)
  setOnline(true)
  await vi.advanceTimersByTimeAsync(100)
  expect([seen, left].map(shown)).toEqual(['new/seen', undefined])
})

it('a smaller file stands in for a photo until that can be loaded', async () => {
  const { cubit, failWith, shown } = createCubit({ stored: ['a'] })
  failWith(new ServerFailure())
  cubit.show(photoOf('a'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown(photoOf('a'))).toBe('old/a')
  failWith(null)
  await vi.advanceTimersByTimeAsync(5000)
  expect(shown(photoOf('a'))).toBe('new/a')
})

it.each([
  ['without a network', 4, new NetworkFailure()],
  ['whose service fails', 4, new ServerFailure()],
  ['that got an unreadable answer', 4, new UnknownFailure()],
  ['for which the disk has no room', 1, new StorageFailure()],
  ['that was taken down', 1, new ValidationFailure()],
])(
  'asks for a photo %s %i times in ten minutes, however often it comes into sight, and later by itself',
  async (_, times, failure) => {
    const { cubit, asked, failWith, shown } = createCubit()
    failWith(failure)
    for (let second = 0; second < 600; second++) {
      const photo = photoOf('a')
      cubit.show(photo)
      await vi.advanceTimersByTimeAsync(1000)
      cubit.leave(photo)
    }
    expect(asked).toHaveLength(times)
    cubit.show(photoOf('a'))
    failWith(null)
    await vi.advanceTimersByTimeAsync(200_000)
    expect(shown(photoOf('a'))).toBe('new/a')
  },
)
