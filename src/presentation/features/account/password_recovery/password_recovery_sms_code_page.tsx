import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { useBlocState, useEffects, useEmissions } from '@/platform/bloc/hooks'
import { useBackRefusal, useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { CodeStep } from '../widgets/code_step'
import type { PasswordRecoveryBloc } from './password_recovery_bloc'
import {
  InitiatePasswordRecoveryEvent,
  ResetPasswordRecoveryEvent,
  ValidateRecoverySmsCodeEvent,
} from './password_recovery_event'
import { PasswordRecoveryResetPage } from './password_recovery_reset_page'
import { isPasswordRecoveryBusy } from './password_recovery_state'

/** Asks for the code from the phone, the first of the two proofs. */
export function PasswordRecoverySmsCodePage({
  bloc,
  phoneNumber,
}: {
  bloc: PasswordRecoveryBloc
  phoneNumber: PhoneNumber
}) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const state = useBlocState(bloc)
  const [code, setCode] = useState('')
  useBackRefusal(true)

  useEmissions(bloc, ({ status }, previous) => {
    if (status !== previous.status && status === 'smsCodeValidated') {
      navigator.replace(() => <PasswordRecoveryResetPage bloc={bloc} />)
    }
  })
  // The first page of this way shows them; here the code has to be typed anew.
  useEffects(bloc, () => setCode(''))

  return (
    <AppScaffold title={translate.get('label.password_recovery')} leading={null}>
      <CodeStep
        phoneNumber={phoneNumber}
        code={code}
        onCodeChanged={setCode}
        onCodeCompleted={(typed) => bloc.add(new ValidateRecoverySmsCodeEvent(typed))}
        expiresAt={state.otpExpiresAt}
        isRequesting={state.status === 'requestingCode'}
        isBusy={isPasswordRecoveryBusy(state)}
        onResend={() => bloc.add(new InitiatePasswordRecoveryEvent(phoneNumber))}
        onChangeNumber={() => {
          bloc.add(new ResetPasswordRecoveryEvent())
          close()
        }}
      />
    </AppScaffold>
  )
}
