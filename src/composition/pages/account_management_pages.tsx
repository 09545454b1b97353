import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { ConfirmPhoneChangeCurrentMobileUseCase } from '@/application/use_cases/account/confirm_phone_change_current_mobile_use_case'
import { ConfirmPhoneChangeNewMobileUseCase } from '@/application/use_cases/account/confirm_phone_change_new_mobile_use_case'
import { DeleteAccountUseCase } from '@/application/use_cases/account/delete_account_use_case'
import { RequestDeleteAccountOtpUseCase } from '@/application/use_cases/account/request_delete_account_otp_use_case'
import { RequestPhoneChangeUseCase } from '@/application/use_cases/account/request_phone_change_use_case'
import { AccountRepository } from '@/domain/repositories/account_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ChangePhoneBloc } from '@/presentation/features/account/change_phone/change_phone_bloc'
import { DeleteAccountBloc } from '@/presentation/features/account/delete_account/delete_account_bloc'
import { AccountManagementPage } from '@/presentation/features/account/management/account_management_page'
import { SecurityRouteBuilder } from '@/presentation/features/settings/security/routing/security_route_builder'

export function buildManagement(get: Lookup, userId: string): ReactNode {
  const accounts = get(AuthStateManager)
  const account = get(AccountRepository)
  return (
    <AccountManagementPage
      userId={userId}
      buildSecurity={() => get(SecurityRouteBuilder).buildSettings()}
      createChangePhoneBloc={() =>
        new ChangePhoneBloc(userId, {
          request: new RequestPhoneChangeUseCase(account),
          confirmCurrentMobile: new ConfirmPhoneChangeCurrentMobileUseCase(account),
          confirmNewMobile: new ConfirmPhoneChangeNewMobileUseCase(account, accounts),
        })
      }
      createDeleteAccountBloc={() =>
        new DeleteAccountBloc(userId, {
          requestOtp: new RequestDeleteAccountOtpUseCase(account),
          delete: new DeleteAccountUseCase(account, accounts),
        })
      }
    />
  )
}
