import { AuthStateManager } from '@/application/account/auth_state_manager'
import { WhileOnScreen } from '@/application/account/while_on_screen'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { PaymentUseCase } from '@/application/payments/payment_use_case'
import { VerificationUseCase } from '@/application/wallet/verification_use_case'
import { WithdrawalUseCase } from '@/application/wallet/withdrawal_use_case'
import type { Subsystems } from '@/composition/subsystem'
import { AccountContext } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { PaymentAttemptRepository } from '@/domain/payments/payment_attempt'
import { PaymentPaidDomainEvent } from '@/domain/payments/payment_paid_domain_event'
import { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { FinancialVerificationRemoteDataSource } from '@/infrastructure/wallet/financial_verification_remote_data_source'
import { WalletBalanceRepositoryImpl } from '@/infrastructure/wallet/wallet_balance_repository_impl'
import { WalletFinanceRemoteDataSource } from '@/infrastructure/wallet/wallet_finance_remote_data_source'
import type { Lookup } from '@/platform/service_locator/service_locator'

// Services that only the wallet's pages need. They are loaded with the first of these pages.

export function register(services: Subsystems): void {
  services.addClass(WalletFinanceRemoteDataSource, AppHttpClient, OpenChanges)
  services.addClass(FinancialVerificationRemoteDataSource, AppHttpClient, OpenChanges)
  services.add(WalletFinanceRepository, (get) =>
    guarded('WalletFinanceRepository', get(WalletFinanceRemoteDataSource), get(Guard)),
  )
  services.add(FinancialVerificationRepository, (get) =>
    guarded('FinancialVerificationRepository', get(FinancialVerificationRemoteDataSource), get(Guard)),
  )
  services.add(
    WalletBalanceRepository,
    (get) =>
      new WalletBalanceRepositoryImpl(
        get(AppDatabase),
        get(UserSettingDao),
        get(WalletFinanceRemoteDataSource),
        get(AuthStateManager),
        get(SecureTimeService),
        get(Guard),
      ),
  )
  services.addClass(
    WithdrawalUseCase,
    PaymentAttemptRepository,
    WalletFinanceRepository,
    FinancialVerificationRepository,
    WalletBalanceRepository,
    WhileOnScreen,
  )
  services.addClass(
    VerificationUseCase,
    PaymentAttemptRepository,
    FinancialVerificationRepository,
    WalletFinanceRepository,
    PaymentUseCase,
    WhileOnScreen,
  )
}

export function start(get: Lookup): void {
  get(DomainEventStream)
    .on(PaymentPaidDomainEvent)
    .subscribe(({ accountId }) => {
      void AccountContext.run(accountId, () => get(WalletBalanceRepository).invalidate())
    })
}
