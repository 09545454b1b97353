/*
 * Builds the page for signing in with a verification code. The page gets a factory that assembles
 * the bloc from its use cases, together with the origin of the registration website and a callback
 * that opens links. Services are resolved when one of these functions is called, not while the
 * element is created.
 */
import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { ExternalLinkService } from '@/application/abstractions/external_link_service'
import { GetCountriesUseCase } from '@/application/use_cases/geography/get_countries_use_case'
import { AuthenticateUserUseCase } from '@/application/use_cases/verification/authenticate_user_use_case'
import { RequestVerificationCodeUseCase } from '@/application/use_cases/verification/request_verification_code_use_case'
import { SaveTwoFactorAuthSettingUseCase } from '@/application/use_cases/verification/save_two_factor_auth_setting_use_case'
import { VerifyCodeUseCase } from '@/application/use_cases/verification/verify_code_use_case'
import { VerifyTwoFactorAuthUseCase } from '@/application/use_cases/verification/verify_two_factor_auth_use_case'
import { Guard } from '@/core/errors/guard'
import { RequestedCodeRepository } from '@/domain/repositories/requested_code_repository'
import { VerificationRepository } from '@/domain/repositories/verification_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { registrationWebsite } from '@/presentation/features/account/routing/registration_website'
import { VerificationBloc } from '@/presentation/features/account/verification/verification_bloc'
import { VerificationPage } from '@/presentation/features/account/verification/verification_page'

export function buildVerification(get: Lookup): ReactNode {
  const createBloc = () => {
    // One repository instance backs requesting a code, verifying it and verifying the second
    // factor, so these steps share whatever state it holds. Separate lookups would depend on how
    // the repository is registered.
    const verification = get(VerificationRepository)
    // Some use cases come ready from the lookup, while those around verification and
    // authentication are constructed here, so each call of the factory gives the bloc new ones.
    return new VerificationBloc({
      getCountries: get(GetCountriesUseCase),
      requestCode: new RequestVerificationCodeUseCase(verification),
      verifyCode: new VerifyCodeUseCase(verification),
      verifyTwoFactorAuth: new VerifyTwoFactorAuthUseCase(verification),
      saveTwoFactorAuthSetting: get(SaveTwoFactorAuthSettingUseCase),
      requestedCode: get(RequestedCodeRepository),
      authenticate: new AuthenticateUserUseCase(get(AuthStateManager), get(Guard)),
    })
  }
  // The website origin is computed whenever this function runs, while the link service is looked
  // up anew for each link that is opened.
  return (
    <VerificationPage
      createBloc={createBloc}
      websiteOrigin={registrationWebsite()}
      openLink={(address) => get(ExternalLinkService).open(address)}
    />
  )
}
