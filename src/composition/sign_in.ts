/*
 * Registers what a person needs before being signed in: verification, password recovery, the
 * geography data, the requested codes and the setting for two-factor sign-in. Remote sources sit
 * on the HTTP client, and repositories put the Guard around them. The pages are reached through
 * AccountRouteBuilder, which passes the locator's lookup on to them.
 */
import { GetTwoFactorAuthSettingUseCase } from '@/application/use_cases/verification/get_two_factor_auth_setting_use_case'
import { SaveTwoFactorAuthSettingUseCase } from '@/application/use_cases/verification/save_two_factor_auth_setting_use_case'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { ClientInstallationProvider } from '@/domain/ports/client_installation_provider'
import { GeographyRepository } from '@/domain/repositories/geography_repository'
import { PasswordRecoveryRepository } from '@/domain/repositories/password_recovery_repository'
import { RequestedCodeRepository } from '@/domain/repositories/requested_code_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { VerificationRepository } from '@/domain/repositories/verification_repository'
import { RequestedCodeLocalDataSource } from '@/infrastructure/data_sources/local/secure_storage/requested_code_local_data_source'
import { GeographyRemoteDataSource } from '@/infrastructure/data_sources/remote/geography_remote_data_source'
import { PasswordRecoveryRemoteDataSource } from '@/infrastructure/data_sources/remote/password_recovery_remote_data_source'
import { VerificationRemoteDataSource } from '@/infrastructure/data_sources/remote/verification_remote_data_source'
import { PasswordRecoveryRepositoryImpl } from '@/infrastructure/repositories/password_recovery_repository_impl'
import { VerificationRepositoryImpl } from '@/infrastructure/repositories/verification_repository_impl'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { buildVerification } from './pages/sign_in_pages'
import type { Subsystem } from './subsystem'

/**
 * Loaded on demand, whereas the verification page is imported directly: it is what a signed-out
 * user sees first, and recovery is a side path.
 */
const recoveryPages = lazyViews(() => import('./pages/password_recovery_pages'))

export const signIn: Subsystem = {
  register(services) {
    // Of the three remote sources, only this one also needs the provider of the client
    // installation.
    services.addClass(VerificationRemoteDataSource, AppHttpClient, ClientInstallationProvider)
    services.addClass(PasswordRecoveryRemoteDataSource, AppHttpClient)
    services.addClass(GeographyRemoteDataSource, AppHttpClient)
    // Registered under the abstract repository, so that callers depend on the domain type and not
    // on the class behind it.
    services.add(
      VerificationRepository,
      (get) => new VerificationRepositoryImpl(get(VerificationRemoteDataSource), get(Guard)),
    )
    services.add(
      PasswordRecoveryRepository,
      (get) => new PasswordRecoveryRepositoryImpl(get(PasswordRecoveryRemoteDataSource), get(Guard)),
    )
    // There is no implementation class in between: the guarded data source itself serves as the
    // repository, so its methods must match those of the repository. The name tells the Guard
    // whose call it handles.
    services.add(GeographyRepository, (get) =>
      guarded('GeographyRepository', get(GeographyRemoteDataSource), get(Guard)),
    )
    // Requested codes go to secure storage and not to the service, but get the same guarded
    // wrapping as the geography data.
    services.addClass(RequestedCodeLocalDataSource, SecureStorage)
    services.add(RequestedCodeRepository, (get) =>
      guarded('RequestedCodeRepository', get(RequestedCodeLocalDataSource), get(Guard)),
    )
    services.addClass(GetTwoFactorAuthSettingUseCase, UserSettingRepository)
    services.addClass(SaveTwoFactorAuthSettingUseCase, UserSettingRepository)
    // A plain object is enough for the route builder. Both methods keep the lookup and use it only
    // when a page is built, so creating the builder creates none of the services behind the pages.
    services.add(AccountRouteBuilder, (get) => ({
      buildVerification: () => buildVerification(get),
      // The phone number is passed along, so that the recovery page can start with it.
      buildPasswordRecovery: (phoneNumber) =>
        recoveryPages((pages) => pages.buildPasswordRecovery(get, phoneNumber)),
    }))
  },
}
