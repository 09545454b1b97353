import type { Guard } from '@/core/errors/guard'
import { AccountRepository, type PhoneChangeCode } from '@/domain/account/account_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import type { AccountRemoteDataSource } from './account_remote_data_source'

export class AccountRepositoryImpl extends AccountRepository {
  constructor(
    private readonly remote: AccountRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  requestPhoneChange({ fullNumber }: PhoneNumber) {
    return this.run('requestPhoneChange', () => this.remote.requestPhoneChange(fullNumber))
  }

  confirmPhoneChangeCurrentMobile(proof: PhoneChangeCode, currentPassword: string) {
    return this.run('confirmPhoneChangeCurrentMobile', () =>
      this.remote.confirmPhoneChange({ ...proof, currentPassword }),
    )
  }

  confirmPhoneChangeNewMobile(proof: PhoneChangeCode, { fullNumber: newMobile }: PhoneNumber) {
    return this.run('confirmPhoneChangeNewMobile', () =>
      this.remote.confirmNewMobile({ ...proof, newMobile }),
    )
  }

  recallNewMobile() {
    return this.run('recallNewMobile', () => this.remote.recallNewMobile())
  }

  requestDeleteAccountOtp() {
    return this.run('requestDeleteAccountOtp', () => this.remote.requestDeleteAccountOtp())
  }

  deleteAccount(code: string, otpToken: string) {
    return this.run('deleteAccount', () => this.remote.deleteAccount(code, otpToken))
  }

  private run<T>(operation: string, action: () => Promise<T>) {
    return this.guard.runAsync(action, { context: `AccountRepository.${operation}` })
  }
}
