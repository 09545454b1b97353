import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ConfirmPhoneChangeNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import { DeleteAccountUseCase } from '@/application/account/delete_account_use_case'
import { DeletedAccounts } from '@/application/account/deleted_accounts'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { forAccount } from '@/core/context/account_context'
import { AccountRepository } from '@/domain/account/account_repository'
import { KeptSteps } from '@/infrastructure/account/kept_steps'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ChangePhoneCubit } from '@/presentation/features/account/change_phone/change_phone_cubit'
import { DeleteAccountCubit } from '@/presentation/features/account/delete_account/delete_account_cubit'
import { AccountManagementPage } from '@/presentation/features/account/management/account_management_page'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'

export function buildManagement(get: Lookup, userId: string): ReactNode {
  const accounts = get(AuthStateManager)
  const account = forAccount(userId, get(AccountRepository))
  return (
    <AccountManagementPage
      userId={userId}
      buildSecurity={() => get(SecurityRouteBuilder).buildSettings()}
      createChangePhoneCubit={() =>
        new ChangePhoneCubit(
          userId,
          account,
          new ConfirmPhoneChangeNewMobileUseCase(account, accounts),
          get(KeptSteps).phoneChangeOf(userId),
          get(SecureTimeService),
        )
      }
      createDeleteAccountCubit={() =>
        new DeleteAccountCubit(userId, account, new DeleteAccountUseCase(account, get(DeletedAccounts)))
      }
    />
  )
}
