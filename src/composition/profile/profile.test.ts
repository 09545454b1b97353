import { beforeEach, describe, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { LoadProfileOnboardingUseCase } from '@/application/profile/load_profile_onboarding_use_case'
import { ProfileUserNameIsAvailableUseCase } from '@/application/profile/profile_user_name_is_available_use_case'
import { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { UpdateProfileUseCase } from '@/application/profile/update_profile_use_case'
import { UpdateProfileUserNameUseCase } from '@/application/profile/update_profile_user_name_use_case'
import { UpsertProfileNameUseCase } from '@/application/profile/upsert_profile_name_use_case'
import { composeApplication } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import { onboardingStepSettingKey } from '@/domain/profile/profile_onboarding'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach } from '../../../local_services/people/first_people'
import { TestClient } from '../../../local_services/test_client'

const batchPath = '/chat/api/public/profiles/batch'
const always = () => true

const running = runningServices()
let services: ServiceLocator
let profiles: UserProfileRepository

beforeEach(async () => {
  services = await composeApplication(memoryDevice().ground)
  profiles = services.get(UserProfileRepository)
})

/** Signs in with the phone number, which may belong to a new user, and returns the account's id. */
async function signIn(mobile: string): Promise<string> {
  const client = new TestClient(running)
  const { body } = await client.verify(mobile)
  const id = String(body.id)
  await services
    .get(AuthStateManager)
    .login(new UserAccount(id, mobile), client.accessToken, client.refreshToken)
  return id
}

const order = (method: string, path: string, fault: Partial<FaultOrder>) =>
  running.services.faults.order({ method, path, ...fault })

async function answerOf<T>(result: Promise<Result<T>>): Promise<T | string> {
  const answer = await result
  return answer.ok ? answer.value : answer.failure.messageKey
}

describe('the onboarding of an account', () => {
  const load = (id: string, isActive = always) =>
    answerOf(services.get(LoadProfileOnboardingUseCase).call(id, { isActive }))
  const giveName = (id: string, name: string) =>
    answerOf(
      new UpsertProfileNameUseCase(profiles, services.get(SecureTimeService)).call(id, {
        name,
        isActive: always,
      }),
    )
  const store = (accountId: string, value: string) =>
    services.get(UserSettingRepository).upsert({ accountId, key: onboardingStepSettingKey, value })

  it('is skipped for a user with a name, from then on even without a network', async () => {
    const id = await signIn(coach.mobile)
    expect(await load(id)).toBeNull()
    order('POST', '*', { times: 9, answer: 'refused' })
    expect(await load(id)).toBeNull()
  })

  it('asks a new account for its name until there is one', async () => {
    const id = await signIn('+989121112233')
    await store(id, 'completed')
    expect(await load(id)).toEqual({ step: 'name', name: '' })
    expect(await giveName(id, '  ')).toBe('errors.name_required')
    expect(await giveName(id, 'x'.repeat(51))).toBe('errors.profile_name_too_long')
    order('PUT', '/chat/api/profile', { answer: { status: 500 } })
    expect(await giveName(id, 'Negar')).toBe('errors.server')
    expect(await load(id)).toEqual({ step: 'name', name: '' })

    const name = 'N'.repeat(50)
    expect(await giveName(id, ` ${name} `)).toMatchObject({ userId: id, name, isDeleted: false })
    // As if the application had been closed before the step was stored.
    expect(await load(id)).toEqual({ step: 'identity', name })
  })

  it('accepts a name that the service has saved, even if the stored profile cannot be read', async () => {
    const id = await signIn('+989121112233')
    vi.spyOn(profiles, 'getLocal').mockResolvedValue(failed(new StorageFailure()))
    expect(await giveName(id, 'Negar')).toBeNull()
  })

  it('fails to load if the profile or the stored step cannot be read', async () => {
    const id = await signIn(coach.mobile)
    order('POST', batchPath, { answer: 'refused' })
    expect(await load(id)).toBe('errors.network')
    expect(await load(id, () => false)).toBe('errors.authentication')
    await store(id, 'unheard of')
    expect(await load(id)).toBe('errors.storage')
  })
})

describe('the profiles of users', () => {
  const refresh = (id: string, userIds: string[], includeSecurityNames = false) =>
    answerOf(
      new RefreshProfilesUseCase(profiles).call(id, {
        userIds,
        maxAge: 0,
        includeSecurityNames,
        isActive: always,
      }),
    )

  it('are loaded from both services, even if some users have no profile', async () => {
    const nameless = await signIn('+989121112233')
    const id = await signIn(athlete.mobile)
    const seen: string[] = []
    profiles.watchProfile(coach.id).subscribe(({ name }) => seen.push(name))
    expect(await refresh(id, [nameless, coach.id, crypto.randomUUID()])).toBeUndefined()
    expect(seen).toEqual([coach.name])
    expect(await answerOf(profiles.getLocal(nameless))).toBeNull()
    expect(await answerOf(profiles.getLocal(coach.id))).toMatchObject({
      userName: 'niloofar',
      images: { length: 1 },
    })
    await refresh(id, [coach.id], true)
    expect(running.services.received.find('GET', '*/search/public-identities')).toHaveLength(1)
  })

  it('are stored even if one of them is invalid', async () => {
    const id = await signIn(athlete.mobile)
    const photos = Array.from({ length: 60 }, () => ({
      file_id: id,
      file_path: `${id}/${id}.jpg`,
      total_size: 100_000,
      mime_type: 'image/jpeg',
      blur_hash: 'L'.repeat(28),
    }))
    const answer = [
      { user_id: id, name: 'x'.repeat(51) },
      { user_id: coach.id, name: 'Niloofar', images: photos },
    ]
    order('POST', batchPath, { answer: { status: 200, body: { profiles: answer } } })
    expect(await refresh(id, [id, coach.id])).toBeUndefined()
    expect(await answerOf(profiles.getLocal(coach.id))).toMatchObject({ images: { length: 60 } })
  })

  it('keep the changes that the account has made when an older answer arrives late', async () => {
    const id = await signIn(athlete.mobile)
    await refresh(id, [id])
    const time = services.get(SecureTimeService)
    const old = { user_id: id, name: 'Old', updated_at: 1 }
    order('POST', batchPath, { delay: 300, answer: { status: 200, body: { profiles: [old] } } })
    const late = refresh(id, [id])
    await expect.poll(() => running.services.received.find('POST', batchPath)).toHaveLength(2)
    await new UpdateProfileUseCase(profiles, time).call(id, { name: 'Arash K.' })
    await new UpdateProfileUserNameUseCase(profiles, time).call(id, ' ArashK ')
    await late
    expect(await answerOf(profiles.getLocal(id))).toMatchObject({ name: 'Arash K.', userName: 'ArashK' })
  })

  it('are found by user name, regardless of upper and lower case', async () => {
    const id = await signIn(athlete.mobile)
    const isAvailable = new ProfileUserNameIsAvailableUseCase(profiles)
    expect(await answerOf(profiles.getUserIdByUserName('Niloofar'))).toBe(coach.id)
    expect(await answerOf(profiles.getUserIdByUserName('nobody'))).toBeNull()
    expect(await answerOf(isAvailable.call(id, ' NILOOFAR '))).toBe(false)
    expect(await answerOf(isAvailable.call(id, 'somebody'))).toBe(true)
    expect(await answerOf(isAvailable.call(id, '  '))).toBe('errors.name_required')
  })
})
