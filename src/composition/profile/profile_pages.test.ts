import type { Observable } from 'rxjs'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { ProfilePhotoJournal } from '@/application/profile/photos/profile_photo_journal'
import { composeApplication } from '@/composition/service_locator'
import type { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { signedInPhone } from '@/composition/test/signed_in_phone'
import { AccountContext } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { CancellationToken } from '@/core/network/cancellation_token'
import { newDraft } from '@/platform/files/drafts'
import { NodeUpload } from '@/platform/http/node_upload'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import type { UserProfileCubit } from '@/presentation/features/profile/user_profile/user_profile_cubit'
import type { Notice } from '@/presentation/shared/notices/notice'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { portraitOf } from '../../../local_services/people/portraits'
import {
  createAddProfilePhotoUseCase,
  createBlockedUsersCubit,
  createUserProfileCubit,
  createUserProfileInfoCubit,
} from './profile_holders'

const gallery = '/chat/api/profile/gallery'
const portrait = portraitOf(coach.id).file_id

const running = runningServices()
let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator

beforeEach(async () => {
  vi.stubGlobal('XMLHttpRequest', NodeUpload)
  ;({ device, services } = await signedInPhone(running, coach))
  preparePictures()
})

/** Takes pictures as they are, because Node cannot decode them. */
function preparePictures(): void {
  const processImage = async (path: string) =>
    success({ bytes: await device.files.read(path), width: 1, height: 1, blurHash: 'LK' })
  services.set(ImageProcessingService, {
    makeShowable: async (picture) => success(picture),
    processImage,
    isShowable: async () => true,
    readImageFrameSize: async () => null,
    encodeBlurHash: async () => '',
  })
}

const order = (method: string, path: string, fault: Partial<FaultOrder>) =>
  running.services.faults.order({ method, path, ...fault })

const received = (method: string, path: string) => running.services.received.find(method, path).length

/** Collects the text keys of the notices that the state holder announces from now on. */
function news(holder: { effects: Observable<Notice> }): string[] {
  const heard: string[] = []
  holder.effects.subscribe(({ messageKey }) => heard.push(messageKey))
  return heard
}

describe("the photos in the user's own profile", () => {
  let page: UserProfileCubit

  async function openPage(): Promise<void> {
    page = createUserProfileCubit(services.get, coach.id)
    await page.load()
  }
  beforeEach(openPage)

  const fileIds = () => page.state.profile?.images.map(({ fileId }) => fileId) ?? []
  const journal = () => AccountContext.run(coach.id, () => services.get(ProfilePhotoJournal).list())
  const add = (name: string, replacedFileId?: string) => page.addPhoto(new Blob([name]), replacedFileId)
  const drafts = () => device.files.list('drafts')

  it('can be added in parallel, replaced and deleted', async () => {
    const both = [add('a'), add('b')]
    await expect.poll(() => page.state.pendingPhotos).toHaveLength(2)
    expect(await Promise.all(both)).toEqual([true, true])
    expect(page.state).toMatchObject({ pendingPhotos: [], photoIndex: 0 })
    const [newest, older] = fileIds()
    expect(fileIds()).toEqual([newest, older, portrait])
    expect(await journal()).toEqual([])

    expect(await add('c', older)).toBe(true)
    expect(fileIds().slice(1)).toEqual([newest, portrait])
    page.swipeToPhoto(2)
    await page.deletePhoto(portrait)
    expect(page.state).toMatchObject({ photoIndex: 1, isDeletingPhoto: false })
    expect(fileIds()).toHaveLength(2)
    expect(await drafts()).toEqual([])
  })

  it('are not added twice when an answer was lost', async () => {
    const heard = news(page)
    order('POST', gallery, { answer: 'lost' })
    expect(await add('b')).toBe(true)
    const [added = ''] = fileIds()
    order('DELETE', `${gallery}/*`, { answer: 'lost' })
    await page.deletePhoto(added)
    expect(fileIds()).toEqual([portrait])
    expect(heard).not.toContain('errors.network')
    heard.length = 0

    order('POST', gallery, { answer: 'lost', times: 2 })
    const photo = new Blob(['a'])
    expect(await page.addPhoto(photo)).toBe(false)
    expect(heard).toEqual(['errors.network.unanswered'])
    // The photo appears after all, so that the user does not pick it again.
    await expect.poll(fileIds).toHaveLength(2)
    expect(await page.addPhoto(photo)).toBe(true)
    expect(fileIds()).toHaveLength(2)
    expect([received('POST', '*/InitiateUpload'), received('POST', gallery)]).toEqual([2, 4])
    expect(await journal()).toEqual([])

    order('DELETE', `${gallery}/*`, { answer: 'lost', times: 2 })
    await page.deletePhoto(portrait)
    await expect.poll(fileIds).toHaveLength(1)
  })

  it('are shown as the service has them, even if the connection breaks after a change, or before its answer', async () => {
    const heard = news(page)
    order('POST', '*/public/profiles/batch', { answer: 'refused', times: 9 })
    expect(await add('a')).toBe(true)
    const [added = ''] = fileIds()
    expect(fileIds()).toEqual([added, portrait])
    await page.deletePhoto(added)
    expect([fileIds(), heard]).toEqual([[portrait], []])

    order('DELETE', `${gallery}/*`, { answer: 'lost', times: 2 })
    await page.deletePhoto(portrait)
    expect([fileIds(), heard]).toEqual([[portrait], ['errors.network.unanswered']])
    running.services.faults.clear()
    services = await composeApplication(device.ground)
    await openPage()
    expect(fileIds()).toEqual([])
  })

  it('leave nothing behind when their upload is cancelled or takes too long', async () => {
    const heard = news(page)
    order('PUT', '/file/api/parts/*', { times: 2, answer: 'silent' })
    const cancelled = add('a')
    await expect.poll(() => received('PUT', '/file/api/parts/*')).toBe(1)
    for (const photo of page.state.pendingPhotos) page.cancelUpload(photo)
    expect(await cancelled).toBe(false)
    expect(heard).toEqual(['errors.network.cancelled'])

    const path = newDraft()
    await device.files.write(path, new Blob(['b']))
    const slow = await createAddProfilePhotoUseCase(services.get).call(coach.id, {
      path,
      uploadKey: 'b',
      budget: 500,
      cancelToken: new CancellationToken(),
    })
    expect(slow).toMatchObject({ ok: false, failure: { messageKey: 'errors.network.timeout' } })
    expect(received('DELETE', '*/AbortUpload/*')).toBe(2)
    expect(await journal()).toEqual([])
    expect([page.state.pendingPhotos, await drafts()]).toEqual([[], []])
  })

  it('leave nothing behind when the application ends during their upload', async () => {
    order('PUT', '/file/api/parts/*', { answer: 'silent' })
    const killed = page
    const lost = add('a')
    await expect.poll(() => received('PUT', '/file/api/parts/*')).toBe(1)
    services = await composeApplication(device.ground)
    preparePictures()
    await openPage()
    await expect.poll(journal).toEqual([])
    expect(received('DELETE', '*/AbortUpload/*')).toBe(1)
    killed.close()
    await lost
  })

  it('are deleted on the service a day after their upload, if they are in no profile', async () => {
    order('POST', gallery, { answer: { status: 500 } })
    expect(await add('a')).toBe(false)
    await openPage()
    const asked = `/chat/api/public/profiles/${coach.id}`
    await expect.poll(() => running.services.received.find('GET', asked)[0]?.status).toBe(200)
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(await journal()).toHaveLength(1)
    page.close()
    vi.spyOn(services.get(SecureTimeService), 'now').mockReturnValue(Date.now() + 90_000_000)
    await openPage()
    await expect.poll(journal).toEqual([])
    expect(received('DELETE', '*/DeleteFile/*')).toBe(1)
  })
})

it('shows stored profiles without a network, and accepts only a user name that is free', async () => {
  const stored = createUserProfileCubit(services.get, friend.id)
  await stored.load()
  expect(stored.state).toMatchObject({ isLoading: false, profile: { name: friend.name } })
  device.connectivity.setOnline(false)
  const offline = createUserProfileCubit(services.get, friend.id)
  const unknown = createUserProfileCubit(services.get, athlete.id)
  const heard = [news(offline), news(unknown)]
  await Promise.all([offline.refresh(), unknown.load()])
  expect(offline.state).toMatchObject({ isLoading: false, profile: { name: friend.name } })
  expect(unknown.state).toMatchObject({ isLoading: false, profile: null })
  expect(heard).toEqual([[], ['errors.network.no_internet']])

  device.connectivity.setOnline(true)
  const own = createUserProfileCubit(services.get, coach.id)
  const told = news(own)
  await own.load()
  expect(await Promise.all(['arash', 'free1'].map(own.userNameIsAvailable))).toEqual([false, true])
  expect([await own.updateUserName('arash'), await own.updateUserName('free1')]).toEqual([false, true])
  expect([await own.update({ bio: 'سلام' }), told]).toEqual([true, ['errors.user_name_taken']])
  expect(own.state.profile).toMatchObject({ userName: 'free1', bio: 'سلام' })
  const nobody = createUserProfileCubit(services.get, crypto.randomUUID())
  await nobody.load()
  expect(nobody.state).toMatchObject({ isLoading: false, profile: null })
})

it('loads blocked users page by page, including changes that are made meanwhile', async () => {
  const people = running.services.residents.fillInbox(coach.id, { people: 60, messages: 0 })
  const list = createBlockedUsersCubit(services.get)
  const heard = news(list)
  for (const userId of people) await list.setBlocked(userId, true)
  expect(heard).toEqual(people.map(() => 'label.user_blocked'))

  const page = createBlockedUsersCubit(services.get)
  const blockedUserIds = people.slice(0, 50)
  const body = { blockedUserIds, hasMore: true, nextCursor: blockedUserIds.at(-1) }
  order('GET', '/chat/api/blocks', { delay: 200, answer: { status: 200, body } })
  const first = page.load()
  await expect.poll(() => received('GET', '/chat/api/blocks')).toBe(1)
  await list.setBlocked(people[0] ?? '', false)
  await list.setBlocked(friend.id, true)
  await first
  expect(page.state.userIds).toEqual([...people.slice(1, 50), friend.id])
  await page.load()
  expect(page.state).toMatchObject({ userIds: { length: 60 }, nextCursor: null, hasFailed: false })

  order('DELETE', '/chat/api/blocks/*', { answer: { status: 200, body: { isBlocked: true } } })
  expect(await list.setBlocked(friend.id, false)).toBe(false)
  expect(heard.at(-1)).toBe('errors.block_outcome_unknown')
  expect(page.state.userIds).toContain(friend.id)
})

describe('the personal details', () => {
  const details = '/security/api/v1/UserProfile'
  const open = async () => {
    const page = createUserProfileInfoCubit(services.get)
    const heard = news(page)
    await page.load()
    const { info } = page.state
    if (!info) throw new Error('There are no details.')
    return { page, heard, info }
  }

  it('can be corrected at once if the answer to saving them was lost', async () => {
    const { page, heard, info } = await open()
    order('PUT', details, { answer: 'lost' })
    order('GET', details, { answer: 'refused', times: 2 })
    expect(await page.save({ ...info, heightCm: 17 })).toBe(false)
    expect([heard, page.state.isChangeOpen]).toEqual([['errors.network.unanswered'], true])
    order('PUT', details, { answer: { status: 422 } })
    expect(await page.save({ ...info, heightCm: 1710 })).toBe(false)
    expect(page.state).toMatchObject({ changedElsewhere: [], isChangeOpen: false, info: { heightCm: 17 } })
    expect(await page.save({ ...info, heightCm: 171 })).toBe(true)
    expect(page.state).toMatchObject({ changedElsewhere: [], info: { heightCm: 171 } })
  })

  it('are saved even if the answer was lost, and on a second try if another device has changed them', async () => {
    const { page, heard, info } = await open()
    order('PUT', details, { answer: 'lost' })
    expect(await page.save({ ...info, heightCm: 170 })).toBe(true)

    const other = createUserProfileInfoCubit(services.get)
    await other.load()
    expect(await other.save({ ...info, heightCm: 170, weightKg: 60 })).toBe(true)
    expect(await page.save({ ...info, heightCm: 171 })).toBe(false)
    expect(heard).toEqual(['errors.conflict'])
    expect(page.state).toMatchObject({
      changedElsewhere: ['weightKg'],
      info: { weightKg: 60, heightCm: 170 },
    })
    expect(await page.save({ ...info, heightCm: 171, weightKg: 60 })).toBe(true)
    expect(page.state).toMatchObject({ changedElsewhere: [], info: { heightCm: 171 } })
  })

  it('show their place, even if a saving is refused before the list of countries is there', async () => {
    order('GET', '*/Geography/Country', { delay: 300 })
    order('PUT', details, { answer: { status: 422 } })
    const page = createUserProfileInfoCubit(services.get)
    const loading = page.load()
    await expect.poll(() => page.state.info).not.toBeNull()
    if (page.state.info) expect(await page.save(page.state.info)).toBe(false)
    await loading
    expect(page.place.state.cityId).toBe('c1p1t1')
  })

  it('keep the place if the user has not changed it, and accept only a complete one', async () => {
    order('GET', '*/Geography/Country', { answer: { status: 500 } })
    const { page, heard, info } = await open()
    expect(await page.save({ ...info, heightCm: 170 })).toBe(true)
    expect(page.state.info).toMatchObject({ cityName: 'تهران', heightCm: 170, revision: 2 })

    expect(page.place.state).toMatchObject({ hasFailed: true, saved: { cityName: 'تهران' } })
    await page.place.retry()
    expect(page.place.state).toMatchObject({
      hasFailed: false,
      saved: null,
      countryId: 'c1',
      provinceId: 'c1p1',
      cityId: 'c1p1t1',
    })
    order('GET', '*/Country/c1/Province', { delay: 100 })
    await Promise.all([page.place.chooseCountry('c1'), page.place.chooseCountry('c2')])
    expect(page.place.state).toMatchObject({ countryId: 'c2', provinceId: null, cityId: null, loading: null })
    expect(page.place.state.provinces.map(({ name }) => name)).toContain('آنکارا')
    expect(await page.save(info)).toBe(false)
    expect(heard).toEqual(['errors.server', 'profile_privacy.location_incomplete'])
    page.place.clear()
    expect(await page.save(info)).toBe(true)
    expect(running.services.received.find('PUT', details).at(-1)?.body).toMatchObject({ cityId: null })
  })
})
