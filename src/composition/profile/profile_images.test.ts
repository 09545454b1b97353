import { beforeEach, expect, it } from 'vitest'
import {
  GetProfileImageUseCase,
  type ProfileImageRequest,
} from '@/application/profile/get_profile_image_use_case'
import { composeApplication } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { coach } from '../../../local_services/people/first_people'
import { portraitOf } from '../../../local_services/people/portraits'

const lookups = '*/GetPublicImageVariants'
const images = '/file/api/images/*'
const photo = { userId: coach.id, fileId: portraitOf(coach.id).file_id }

const running = runningServices()
let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator

beforeEach(async () => {
  device = memoryDevice()
  services = await composeApplication(device.ground)
})

const order = (method: string, path: string, fault: Partial<FaultOrder>) =>
  running.services.faults.order({ method, path, ...fault })

const received = (method: string, path: string) => running.services.received.find(method, path).length

/** Returns the width from the name of the image file, or the text key of the error. */
async function load(request: Partial<ProfileImageRequest> = {}): Promise<string> {
  const image = await services.get(GetProfileImageUseCase).call({ ...photo, size: 256, ...request })
  if (!image.ok) return image.failure.messageKey
  expect(await device.files.exists(image.value)).toBe(true)
  return image.value.split('_')[1] ?? ''
}

/** Returns the width of the photo that is already stored on this device, if there is one. */
async function findStored(size: number): Promise<string | undefined> {
  const path = await services.get(GetProfileImageUseCase).findStored({ ...photo, size })
  return path?.split('_')[1]
}

it('fetches a photo once in each size, and has it even without a network from then on', async () => {
  expect(await Promise.all([load(), load(), load({ size: 512 })])).toEqual(['256', '256', '512'])
  expect([received('POST', lookups), received('GET', images)]).toEqual([1, 2])
  const marker = await device.files.read(`users/profile/${coach.id}/${photo.fileId}_256.current`)
  expect(await device.files.list(`users/profile/${coach.id}`)).toContain(new TextDecoder().decode(marker))

  services = await composeApplication(device.ground)
  device.connectivity.setOnline(false)
  expect(await Promise.all([128, 256, 1024].map(findStored))).toEqual(['256', '256', '512'])
})

it('loads the photos of 500 people with a few requests', async () => {
  const people = Array.from({ length: 500 }, () => crypto.randomUUID())
  const all = people.map((userId) => load({ userId, fileId: portraitOf(userId).file_id, size: 128 }))
  expect(new Set(await Promise.all(all))).toEqual(new Set(['128']))
  expect(received('POST', lookups)).toBe(10)
})

it.each<[fault: string, order: Partial<FaultOrder>]>([
  ['a picture that ends early', { answer: 'half' }],
  ['something other than a picture', { answer: 'nonsense' }],
])('does not keep %s', async (_, fault) => {
  order('GET', images, fault)
  expect(await load()).toMatch(/^errors\./)
  expect(await device.files.list(`users/profile/${coach.id}`)).toEqual([])
  expect(await load()).toBe('256')
})

it('requests new URLs if the known ones stop working before their time', async () => {
  order('GET', images, { answer: { status: 403 } })
  expect(await load()).toBe('256')
  expect(received('POST', lookups)).toBe(2)
})

it('deletes a photo from this device if it was removed from the service', async () => {
  await load()
  services = await composeApplication(device.ground)
  order('POST', lookups, { answer: { status: 200, body: [{ image: null }] } })
  expect(await load()).toBe('errors.download_failed')
  expect(await findStored(256)).toBeUndefined()
})
