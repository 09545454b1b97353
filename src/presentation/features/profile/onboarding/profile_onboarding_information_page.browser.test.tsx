import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { type Result, success } from '@/core/errors/result'
import type { GeographyRepository } from '@/domain/profile/geography_repository'
import type { UserProfileInfo, UserProfileInfoEdit } from '@/domain/profile/user_profile_info'
import { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'
import { showView } from '@/presentation/shared/testing/show_view'
import { UserProfileInfoCubit } from '../information/user_profile_info_cubit'
import { ProfileOnboardingCubit } from './profile_onboarding_cubit'
import { ProfileOnboardingInformationPage } from './profile_onboarding_information_page'

const [tehran, karaj] = [
  { id: 'tehran', name: 'Tehran' },
  { id: 'karaj', name: 'Karaj' },
]
const geography: GeographyRepository = {
  getCountries: async () => success([{ id: 'iran', code: 'IR', name: 'Iran' }]),
  getProvinces: async () => success([{ id: 'centre', name: 'Centre' }]),
  getCities: async () => success([tehran, karaj]),
}

const before: UserProfileInfo = {
  ...{ id: 'sara', revision: 1, fullName: 'Sara', gender: 'female', birthDate: null, bloodType: null },
  ...{ nationalId: '0012345679', isNationalIdVerified: true, heightCm: null, weightKg: null },
  ...{
    cityId: tehran.id,
    cityName: 'Tehran',
    provinceName: 'Centre',
    countryName: 'Iran',
    countryCode: 'IR',
  },
  visibility: new Set(),
}

it('after the verification, continues with the stored details, not with the changes that the user has discarded', async () => {
  let stored = before
  const saved: UserProfileInfoEdit[] = []
  const details = {
    getCurrent: async () => success(stored),
    save: async (edit: UserProfileInfoEdit): Promise<Result<UserProfileInfo>> => {
      saved.push(edit)
      return success({ ...stored, ...edit, revision: 3 })
    },
  }
  const info = new UserProfileInfoCubit('sara', details, new PlaceChoiceCubit(geography))
  const onboarding = new ProfileOnboardingCubit(
    { accountId: 'sara', session: { step: 'information', name: 'Sara' }, isActive: () => true },
    { call: async () => success(null) },
    { call: async () => success() },
  )
  const openVerification = async () => {
    stored = { ...before, nationalId: '0499370899', revision: 2 }
  }
  showView(
    <ProfileOnboardingInformationPage
      onboarding={onboarding}
      createCubit={() => info}
      openVerification={openVerification}
    />,
  )
  await expect.poll(() => info.place.state.cityId).toBe(tehran.id)
  info.place.chooseCity(karaj.id)
  await page.getByRole('button', { name: 'Verified' }).click()
  await page.getByRole('button', { name: 'Discard' }).click()
  await page.getByLabelText('Full name').first().fill('Sara K.')
  await expect.element(page.getByRole('textbox', { name: 'National ID' })).toHaveValue('0499370899')
  await page.getByRole('button', { name: 'Save and finish' }).click()
  await expect
    .poll(() => saved)
    .toMatchObject([{ fullName: 'Sara K.', nationalId: '0499370899', cityId: tehran.id }])
})
