import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { useBackRefusal, useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEffects, useEmissions } from '@/platform/state_holders/hooks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { CodeStep } from '../widgets/code_step'
import type { PasswordRecoveryCubit } from './password_recovery_cubit'
import { PasswordRecoveryResetPage } from './password_recovery_reset_page'
import { isPasswordRecoveryBusy } from './password_recovery_state'

/** Asks for the code from the phone. The next page asks for another one, from an e-mail. */
export function PasswordRecoverySmsCodePage({
  cubit,
  phoneNumber,
}: {
  cubit: PasswordRecoveryCubit
  phoneNumber: PhoneNumber
}) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const state = useCubitState(cubit)
  const [code, setCode] = useState('')
  useBackRefusal(true)

  useEmissions(cubit, ({ status }, previous) => {
    if (status !== previous.status && status === 'smsCodeValidated') {
      navigator.replace(() => <PasswordRecoveryResetPage cubit={cubit} />)
    }
  })
  // Clears the code with each notice, for example after a wrong code. The first page of the recovery shows the notice
  // itself.
  useEffects(cubit, () => setCode(''))

  return (
    <AppScaffold title={translate.get('label.password_recovery')} leading={null}>
      <CodeStep
        phoneNumber={phoneNumber}
        code={code}
        onCodeChanged={setCode}
        onCodeCompleted={(typed) => cubit.validateSmsCode(typed)}
        expiresAt={state.otpExpiresAt}
        isRequesting={state.status === 'requestingCode'}
        isBusy={isPasswordRecoveryBusy(state)}
        onResend={() => cubit.initiate(phoneNumber)}
        onChangeNumber={() => {
          cubit.startAnew()
          close()
        }}
      />
    </AppScaffold>
  )
}
