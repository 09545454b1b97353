/*
 * Runs the sign-in as a sequence of steps, each started by an event and reported through one
 * shared state. A requested code is stored on the device until it is accepted or the user resets,
 * so that a later page can resume with it. An accepted code leads either to the two-step password
 * or directly to authentication. Each new step outdates the one before, and handlers ask after
 * waiting whether their step is still the current one. Loading the countries stands outside this
 * sequence.
 */
import type { GetCountriesUseCase } from '@/application/use_cases/geography/get_countries_use_case'
import type { AuthenticateUserUseCase } from '@/application/use_cases/verification/authenticate_user_use_case'
import type { RequestVerificationCodeUseCase } from '@/application/use_cases/verification/request_verification_code_use_case'
import type { SaveTwoFactorAuthSettingUseCase } from '@/application/use_cases/verification/save_two_factor_auth_setting_use_case'
import type { VerifyCodeUseCase } from '@/application/use_cases/verification/verify_code_use_case'
import type { VerifyTwoFactorAuthUseCase } from '@/application/use_cases/verification/verify_two_factor_auth_use_case'
import type { VerificationResult } from '@/domain/entities/verification/verification_result'
import type { RequestedCodeRepository } from '@/domain/repositories/requested_code_repository'
import { Bloc } from '@/platform/bloc/bloc'
import { codeExpiry } from './code_expiry'
import {
  LoadVerificationCountriesEvent,
  RequestVerificationCodeEvent,
  ResetVerificationEvent,
  ResumeVerificationEvent,
  type VerificationEvent,
  VerifyCodeEvent,
  VerifyTwoFactorAuthEvent,
} from './verification_event'
import { initialVerificationState, type VerificationState } from './verification_state'

/**
 * The operations that the bloc depends on. Their failures come back as results with `ok` set to
 * false, so a handler has to look at `ok` before it uses a value.
 */
export interface VerificationUseCases {
  getCountries: Pick<GetCountriesUseCase, 'call'>
  requestCode: Pick<RequestVerificationCodeUseCase, 'call'>
  verifyCode: Pick<VerifyCodeUseCase, 'call'>
  verifyTwoFactorAuth: Pick<VerifyTwoFactorAuthUseCase, 'call'>
  saveTwoFactorAuthSetting: Pick<SaveTwoFactorAuthSettingUseCase, 'call'>
  authenticate: Pick<AuthenticateUserUseCase, 'call'>
  requestedCode: RequestedCodeRepository
}

/**
 * Spread into a patch so that the message of an earlier step does not stay beside the new status.
 * Both fields are cleared, because an old success could otherwise stand next to a new error.
 */
const noMessages = { errorMessage: null, successMessage: null }

/** Signing up and in, from the number to the account. The pages on that way share one of these. */
export class VerificationBloc extends Bloc<VerificationEvent, VerificationState> {
  constructor(private readonly useCases: VerificationUseCases) {
    super(initialVerificationState)
    this.on(LoadVerificationCountriesEvent, () => this.loadCountries())
    this.on(ResumeVerificationEvent, () => this.resume())
    this.on(RequestVerificationCodeEvent, (event) => this.requestCode(event))
    this.on(VerifyCodeEvent, (event) => this.verifyCode(event))
    this.on(VerifyTwoFactorAuthEvent, (event) => this.verifyTwoFactorAuth(event))
    this.on(ResetVerificationEvent, () => {
      // Outdates the running step. Without this, a late answer to a code check could put its
      // status on top of the fresh state.
      this.begin('step')
      // Replaces the whole state, so the loaded countries go too and the next load event fetches
      // them again.
      this.emit(initialVerificationState)
      void this.useCases.requestedCode.delete()
    })
  }

  private async loadCountries(): Promise<void> {
    // After a failed load both conditions are false again, so a later event makes another attempt.
    if (this.state.countries.length > 0 || this.state.isLoadingCountries) return
    this.patch({ isLoadingCountries: true })
    const countries = await this.useCases.getCountries.call()
    // Without the list the page offers the one country that it knows; that is no reason for a message.
    this.patch({ isLoadingCountries: false, ...(countries.ok && { countries: countries.value }) })
  }

  private async resume(): Promise<void> {
    const wanted = this.begin('step')
    const requested = await this.useCases.requestedCode.find()
    // If nothing is stored, or reading fails, the state stays as it was. A code requested while
    // the storage was being read takes precedence over the stored one.
    if (requested.ok && requested.value && wanted()) {
      this.patch({ status: 'codeRequested', ...requested.value })
    }
  }

  private async requestCode({ phoneNumber }: RequestVerificationCodeEvent): Promise<void> {
    // Comes before the validity check, so even an invalid number outdates the step that was
    // running.
    const wanted = this.begin('step')
    const noCode = { phoneNumber, verificationResult: null, otpExpiresAt: null }
    if (!phoneNumber.isValid) return this.fail('errors.invalid_phone_number', noCode)
    this.patch({ ...noMessages, status: 'requestingCode', phoneNumber })
    const token = await this.useCases.requestCode.call(phoneNumber)
    if (!wanted()) return
    if (!token.ok) return this.fail(token.failure.messageKey, noCode)
    const requested = { phoneNumber, otpToken: token.value, otpExpiresAt: codeExpiry() }
    // First, because the user goes to read the message as soon as the page says that there is one.
    await this.useCases.requestedCode.save(requested)
    // Asked a second time, because the user may have reset or requested another code while this
    // one was being saved.
    if (!wanted()) return
    this.patch({ status: 'codeRequested', ...requested, successMessage: 'info.send_code_successfully' })
  }

  private async verifyCode({ phoneNumber, code }: VerifyCodeEvent): Promise<void> {
    const wanted = this.begin('step')
    // Taken from the state and not from the event, so it belongs to the code that was requested or
    // resumed last.
    const otpToken = this.state.otpToken ?? ''
    this.patch({ ...noMessages, status: 'verifyingCode' })
    const result = await this.useCases.verifyCode.call({ phoneNumber, code, otpToken })
    // Comes before the check for failure, so that an error about a replaced code is not shown.
    if (!wanted()) return
    // Passes no changes, so the token and the expiry time stay and the user can correct a typing
    // error.
    if (!result.ok) return this.fail(result.failure.messageKey)
    // A wrong code does not get this far and can still be resumed. An accepted one must not be
    // offered again.
    void this.useCases.requestedCode.delete()
    if (result.value.isTwoFactorAuthentication) {
      this.patch({ status: 'requiresTwoFactor', verificationResult: result.value })
    } else {
      // Hands over the check of this step instead of beginning a new one, so `authenticate` can
      // tell whether its failure still matters.
      await this.authenticate(result.value, wanted)
    }
  }

  private async verifyTwoFactorAuth(event: VerifyTwoFactorAuthEvent): Promise<void> {
    const wanted = this.begin('step')
    this.patch({ ...noMessages, status: 'verifyingCode' })
    const result = await this.useCases.verifyTwoFactorAuth.call(event)
    if (!wanted()) return
    if (!result.ok) return this.fail(result.failure.messageKey)
    // Only a copy of what the service knows: the sign-in goes on without it.
    await this.useCases.saveTwoFactorAuthSetting.call({ userId: result.value.userId, enabled: true })
    if (wanted()) await this.authenticate(result.value, wanted)
  }

  private async authenticate(result: VerificationResult, wanted: () => boolean): Promise<void> {
    const signedIn = await this.useCases.authenticate.call(result)
    if (signedIn.ok) {
      // Also when something newer has begun: the account is on screen now, and these pages have to go.
      this.begin('step')
      this.patch({
        ...noMessages,
        status: 'authenticated',
        verificationResult: result,
        successMessage: 'info.authentication_successfully',
      })
    } else if (wanted()) this.fail(signedIn.failure.messageKey)
  }

  /** Passes through another state, so that the same error a second time is news again. */
  private fail(errorMessage: string, changes: Partial<VerificationState> = {}): void {
    // Two invalid numbers in a row give 'error', 'initial', 'error'. Without this patch the status
    // would stay 'error', because an invalid number is refused before 'requestingCode' is set.
    this.patch({ ...noMessages, status: 'initial' })
    this.patch({ ...changes, status: 'error', errorMessage })
  }
}
