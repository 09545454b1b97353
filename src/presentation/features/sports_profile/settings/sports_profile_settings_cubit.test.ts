import { firstValueFrom, Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type Failure, ForbiddenFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { type SportsWorkspaceProfile, withoutDetails } from '@/domain/sports_profile/sports_workspace_profile'
import { SportsProfileSettingsCubit } from './sports_profile_settings_cubit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const workspace = { categoryId: 'c1', role: 'mentor' } as const
const edit = { experienceStartedAt: new Date(2020, 0, 1), headline: null, honors: [] }

async function open(answer: Result<SportsWorkspaceProfile | null>, isMember = true) {
  const upsertProfile = vi.fn(async () => success())
  const getProfile = async () => failed(new NetworkFailure())
  const profiles = { getMyProfile: async () => answer, getProfile, upsertProfile }
  const cubit = new SportsProfileSettingsCubit('me', workspace, profiles, async () => isMember)
  const loading = cubit.load()
  await vi.advanceTimersByTimeAsync(5000)
  await loading
  return { cubit, upsertProfile }
}

it('offers an empty form to users who have written nothing yet', async () => {
  const { cubit, upsertProfile } = await open(success(null))
  expect(cubit.state).toMatchObject({ status: 'ready', details: null })
  expect(await cubit.save(edit)).toBe(true)
  expect(upsertProfile).toHaveBeenCalledWith({ ...edit, ...workspace })
})

it.each<[what: string, failure: Failure, isMember: boolean, messageKey: string]>([
  ['no network', new NetworkFailure(), true, 'errors.network'],
  ['a new member', new ForbiddenFailure(), true, 'label.workspace_access_provisioning'],
  ['a stranger', new ForbiddenFailure(), false, 'label.workspace_access_denied'],
])('saves nothing if the profile could not be loaded: %s', async (_, failure, isMember, messageKey) => {
  const { cubit, upsertProfile } = await open(failed(failure), isMember)
  expect(cubit.state).toEqual({ status: 'failed', messageKey })
  expect(await cubit.save(edit)).toBe(false)
  expect(upsertProfile).not.toHaveBeenCalled()
})

it('opens before the coach is known, and keeps a coach who becomes known during a save', async () => {
  const [publicProfile, saved] = [new Subject<SportsWorkspaceProfile>(), new Subject<Result<void>>()]
  const profiles = {
    getMyProfile: async () => success(null),
    getProfile: async () => success(await firstValueFrom(publicProfile)),
    upsertProfile: () => firstValueFrom(saved),
  }
  const athlete = { categoryId: 'c1', role: 'member' } as const
  const cubit = new SportsProfileSettingsCubit('me', athlete, profiles, async () => true)
  const loading = cubit.load()
  await vi.advanceTimersByTimeAsync(0)
  expect(cubit.state).toMatchObject({ status: 'ready', coach: null })
  const saving = cubit.save(edit)
  const coach = { currentMentorId: 'coach', currentMentorName: 'Kaveh' }
  const member = { ...coach, information: null, headline: null, experienceStartedAt: null, honors: [] }
  publicProfile.next({ ...withoutDetails({ userId: 'me', categoryId: 'c1' }), member })
  await loading
  saved.next(failed(new NetworkFailure()))
  await saving
  expect(cubit.state).toMatchObject({ status: 'ready', coach, isSaving: false })
})
