import type { ReactNode } from 'react'
import { AccountSafeguards } from '@/application/account/account_safeguards'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { AuthenticateUserUseCase } from '@/application/account/authenticate_user_use_case'
import { ExternalLinkService } from '@/application/device/external_link_service'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { Guard } from '@/core/errors/guard'
import { VerificationRepository } from '@/domain/account/verification_repository'
import { GeographyRepository } from '@/domain/profile/geography_repository'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { KeptSteps } from '@/infrastructure/account/kept_steps'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { accountsMark } from '@/platform/storage/accounts_mark'
import { registrationWebsite } from '@/presentation/features/account/routing/registration_website'
import { VerificationCubit } from '@/presentation/features/account/verification/verification_cubit'
import { VerificationPage } from '@/presentation/features/account/verification/verification_page'

export function buildVerification(get: Lookup): ReactNode {
  const createCubit = () =>
    new VerificationCubit({
      geography: get(GeographyRepository),
      verification: get(VerificationRepository),
      safeguards: get(AccountSafeguards),
      requestedCode: get(KeptSteps).requestedCode,
      passwordRecovery: get(KeptSteps).passwordRecovery,
      time: get(SecureTimeService),
      authenticate: new AuthenticateUserUseCase(get(AuthStateManager), get(Guard)),
    })
  return (
    <VerificationPage
      createCubit={createCubit}
      wasEmptied={() => get(UserPreferencesRepository).lastUserId === null && accountsMark.isSet}
      websiteOrigin={registrationWebsite()}
      openLink={(address) => get(ExternalLinkService).open(address)}
    />
  )
}
