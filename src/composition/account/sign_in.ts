import { SecureTimeService } from '@/application/device/secure_time_service'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { PasswordRecoveryRepository } from '@/domain/account/password_recovery_repository'
import { VerificationRepository } from '@/domain/account/verification_repository'
import { ClientInstallationProvider } from '@/domain/device/client_installation_provider'
import { GeographyRepository } from '@/domain/profile/geography_repository'
import { KeptSteps } from '@/infrastructure/account/kept_steps'
import { PasswordRecoveryRemoteDataSource } from '@/infrastructure/account/password_recovery_remote_data_source'
import { PasswordRecoveryRepositoryImpl } from '@/infrastructure/account/password_recovery_repository_impl'
import { VerificationRemoteDataSource } from '@/infrastructure/account/verification_remote_data_source'
import { VerificationRepositoryImpl } from '@/infrastructure/account/verification_repository_impl'
import { GeographyRemoteDataSource } from '@/infrastructure/profile/geography_remote_data_source'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'

/** Loaded separately, because a start with a signed-in account does not need them. */
const signInPages = lazyViews(() => import('./sign_in_pages'))
const recoveryPages = lazyViews(() => import('./password_recovery_pages'))

export const signIn: Subsystem = {
  register(services) {
    services.addClass(VerificationRemoteDataSource, AppHttpClient, ClientInstallationProvider)
    services.addClass(PasswordRecoveryRemoteDataSource, AppHttpClient)
    services.addClass(GeographyRemoteDataSource, AppHttpClient)
    services.add(
      VerificationRepository,
      (get) => new VerificationRepositoryImpl(get(VerificationRemoteDataSource), get(Guard)),
    )
    services.add(
      PasswordRecoveryRepository,
      (get) => new PasswordRecoveryRepositoryImpl(get(PasswordRecoveryRemoteDataSource), get(Guard)),
    )
    services.add(GeographyRepository, (get) =>
      guarded('GeographyRepository', get(GeographyRemoteDataSource), get(Guard)),
    )
    services.addClass(KeptSteps, SecureStorage, SecureTimeService, Guard)
    services.add(AccountRouteBuilder, (get) => ({
      ...signInPages.routes(get, 'buildVerification'),
      preload: signInPages.preload,
      ...recoveryPages.routes(get, 'buildPasswordRecovery'),
    }))
  },
  start(get) {
    // Loads the pages in advance, so that they also open offline when a user signs out or adds an account.
    get(StartupTasks).addAfterFirstFrame('SignInPages', signInPages.preloadWhenIdle)
  },
}
