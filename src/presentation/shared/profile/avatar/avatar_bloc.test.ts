import { Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { AvatarBloc, AvatarLoadRequested, avatarKey } from './avatar_bloc'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const photoOf = (userId: string) => new AvatarLoadRequested(userId, 'photo', 128)

function createBloc({ stored = [] as string[] } = {}) {
  const connectivity = new Subject<boolean>()
  let isOnline = true
  const asked: string[] = []
  const images = {
    findStored: async ({ userId }: AvatarLoadRequested) => (stored.includes(userId) ? `old/${userId}` : null),
    call: async ({ userId }: AvatarLoadRequested) => {
      asked.push(userId)
      return isOnline ? success(`new/${userId}`) : failed(new NetworkFailure())
    },
  }
  const bloc = new AvatarBloc(images, { onConnectivityChanged: connectivity })
  const setOnline = (value: boolean) => {
    isOnline = value
    connectivity.next(value)
  }
  return {
    bloc,
    asked,
    setOnline,
    shown: (photo: AvatarLoadRequested) => bloc.state.imageCache.get(avatarKey(photo)),
  }
}

it('the service is asked when the scrolling pauses, about what is still shown and not known yet', async () => {
  const { bloc, asked, shown } = createBloc({ stored: ['0', '9'] })
  const people = Array.from({ length: 10 }, (_, index) => photoOf(String(index)))
  for (const [index, photo] of people.entries()) {
    bloc.add(photo)
    await vi.advanceTimersByTimeAsync(50)
    if (index < 8) bloc.leave(photo)
  }
  expect(people.map(shown).filter(Boolean)).toEqual(['old/0', 'old/9'])
  await vi.advanceTimersByTimeAsync(50)
  expect(asked).toEqual(['8', '9'])

  for (const photo of people) bloc.add(photo)
  await vi.advanceTimersByTimeAsync(100)
  expect(asked).toHaveLength(10)
  expect(people.map(shown)).toEqual(people.map(({ userId }) => `new/${userId}`))
})

it('what could not be fetched comes with the network', async () => {
  const { bloc, setOnline, shown } = createBloc()
  const [seen, left] = [photoOf('seen'), photoOf('left')]
  setOnline(false)
  bloc.add(seen)
  bloc.add(left)
  await vi.advanceTimersByTimeAsync(100)
  bloc.leave(left)
  setOnline(true)
  await vi.advanceTimersByTimeAsync(0)
  expect([seen, left].map(shown)).toEqual(['new/seen', undefined])
})
