import type { ReactNode } from 'react'
import { ResetPasswordUseCase } from '@/application/use_cases/password_recovery/reset_password_use_case'
import type { PhoneNumber } from '@/domain/entities/verification/phone_number'
import { PasswordRecoveryRepository } from '@/domain/repositories/password_recovery_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PasswordRecoveryBloc } from '@/presentation/features/account/password_recovery/password_recovery_bloc'
import { PasswordRecoveryPage } from '@/presentation/features/account/password_recovery/password_recovery_page'

export function buildPasswordRecovery(get: Lookup, phoneNumber: PhoneNumber | null): ReactNode {
  const createBloc = () => {
    const recovery = get(PasswordRecoveryRepository)
    return new PasswordRecoveryBloc(recovery, new ResetPasswordUseCase(recovery))
  }
  return <PasswordRecoveryPage createBloc={createBloc} initialPhoneNumber={phoneNumber} />
}
