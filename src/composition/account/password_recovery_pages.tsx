import type { ReactNode } from 'react'
import { ResetPasswordUseCase } from '@/application/account/reset_password_use_case'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { PasswordRecoveryRepository } from '@/domain/account/password_recovery_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { KeptSteps } from '@/infrastructure/account/kept_steps'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PasswordRecoveryCubit } from '@/presentation/features/account/password_recovery/password_recovery_cubit'
import { PasswordRecoveryPage } from '@/presentation/features/account/password_recovery/password_recovery_page'

export function buildPasswordRecovery(get: Lookup, phoneNumber: PhoneNumber | null): ReactNode {
  const createCubit = () => {
    const recovery = get(PasswordRecoveryRepository)
    return new PasswordRecoveryCubit(
      recovery,
      new ResetPasswordUseCase(recovery, get(SecureTimeService)),
      get(KeptSteps).passwordRecovery,
      get(SecureTimeService),
    )
  }
  return <PasswordRecoveryPage createCubit={createCubit} initialPhoneNumber={phoneNumber} />
}
