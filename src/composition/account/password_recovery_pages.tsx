import type { ReactNode } from 'react'
import { ResetPasswordUseCase } from '@/application/account/reset_password_use_case'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { PasswordRecoveryRepository } from '@/domain/account/password_recovery_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PasswordRecoveryBloc } from '@/presentation/features/account/password_recovery/password_recovery_bloc'
import { PasswordRecoveryPage } from '@/presentation/features/account/password_recovery/password_recovery_page'

export function buildPasswordRecovery(get: Lookup, phoneNumber: PhoneNumber | null): ReactNode {
  const createBloc = () => {
    const recovery = get(PasswordRecoveryRepository)
    return new PasswordRecoveryBloc(recovery, new ResetPasswordUseCase(recovery), get(SecureTimeService))
  }
  return <PasswordRecoveryPage createBloc={createBloc} initialPhoneNumber={phoneNumber} />
}
