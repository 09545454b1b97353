/*
 * Collects the code and passes it to the shared cubit as soon as it is complete. The outcome comes
 * back through the cubit's state: a signed-in account closes the sign-in pages, and a required
 * password puts the password page in place of this one.
 */
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { useBackRefusal, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEmissions } from '@/platform/state_holders/hooks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { CodeStep } from '../widgets/code_step'
import { TwoFactorAuthenticationPage } from './two_factor_authentication_page'
import { useSignInNotices } from './use_sign_in_notices'
import type { VerificationCubit } from './verification_cubit'
import { isVerificationBusy } from './verification_state'

/** Asks for the code that was sent to the number. The right one signs the user in or leads to the password page. */
export function VerificationCodePage({
  cubit,
  phoneNumber,
}: {
  cubit: VerificationCubit
  phoneNumber: PhoneNumber
}) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const state = useCubitState(cubit)
  const [code, setCode] = useState('')
  useBackRefusal(true)

  // Patches that leave the status alone, such as a loaded country list, must not navigate again.
  useEmissions(cubit, ({ status, verificationResult }, previous) => {
    if (status === previous.status) return
    if (status === 'authenticated') {
      navigator.popToFirst()
    } else if (status === 'requiresTwoFactor') {
      const token = verificationResult?.twoFactorAuthToken ?? ''
      navigator.replace(() => <TwoFactorAuthenticationPage cubit={cubit} twoFactorAuthToken={token} />)
    }
  })
  // The notice about a newly sent code empties the field too, so digits of the old code do not
  // remain.
  useSignInNotices(cubit, () => setCode(''))

  return (
    <AppScaffold title={translate.get('label.verification_code')} leading={null}>
      <CodeStep
        phoneNumber={phoneNumber}
        code={code}
        onCodeChanged={setCode}
        onCodeCompleted={(typed) => cubit.verifyCode(phoneNumber, typed)}
        expiresAt={state.otpExpiresAt}
        isRequesting={state.status === 'requestingCode'}
        isBusy={isVerificationBusy(state)}
        onResend={() => cubit.requestCode(phoneNumber)}
        onChangeNumber={() => {
          cubit.reset()
          // The listener above ignores 'initial', so resetting alone would leave this page open.
          navigator.popToFirst()
        }}
      />
    </AppScaffold>
  )
}
