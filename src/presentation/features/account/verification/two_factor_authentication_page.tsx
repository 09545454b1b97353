/*
 * Second step of the sign-in for accounts with a two-step password. The form and its button both
 * run the same submit, which hands the typed password and the token to the shared cubit. The page
 * does not wait for a result there: it watches the cubit's state and closes the sign-in pages when
 * the account is signed in or the code is spent. Failures arrive separately as notices, which also
 * empty the field.
 */
import ArrowBackRounded from '@mui/icons-material/ArrowBackRounded'
import CheckRounded from '@mui/icons-material/CheckRounded'
import HelpOutlineRounded from '@mui/icons-material/HelpOutlineRounded'
import LockOutlined from '@mui/icons-material/LockOutlined'
import { Button } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { useBackRefusal, useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEmissions } from '@/platform/state_holders/hooks'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import { PasswordOwner } from '@/presentation/shared/forms/password_owner'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { AccountRouteBuilder } from '../routing/account_route_builder'
import { useSignInNotices } from './use_sign_in_notices'
import type { VerificationCubit } from './verification_cubit'
import { isVerificationBusy } from './verification_state'

/** Asks for the password of the two-step verification, after the code, if the account has one. */
export function TwoFactorAuthenticationPage({
  cubit,
  twoFactorAuthToken,
}: {
  cubit: VerificationCubit
  /**
   * Fixed when the page is built. It is not read from the state, because a failure can set
   * `verificationResult` to null there.
   */
  twoFactorAuthToken: string
}) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const routes = useService(AccountRouteBuilder)
  const state = useCubitState(cubit)
  const [password, setPassword] = useState('')
  const isBusy = isVerificationBusy(state)
  const field = useFocusWhen(!isBusy)
  useBackRefusal(true)

  useEmissions(cubit, ({ status, verificationResult }, previous) => {
    // `verificationResult` is null if the code can no longer be used. Then the user has to start again with a new code.
    const hasEnded = status === 'authenticated' || (status === 'initial' && verificationResult === null)
    // A refused password also ends in 'initial', but it leaves `verificationResult` in place, so
    // the page stays open for another try.
    if (status !== previous.status && hasEnded) navigator.popToFirst()
  })
  // After a notice the password has to be typed again. Emptying it also disables the button until
  // something is typed.
  useSignInNotices(cubit, () => setPassword(''))

  const submit = () => {
    // Trimming is only a test for a blank entry. Three spaces enable the button but end in the
    // warning, while ' pass word ' is sent with its outer spaces.
    if (password.trim()) cubit.verifyTwoFactorAuth(twoFactorAuthToken, password)
    else SnackBarHelper.show(translate.get('warnings.password_required'))
  }
  return (
    <AppScaffold title={translate.get('label.two_factor_authentication')} leading={null}>
      <StepContent
        icon={LockOutlined}
        title={translate.get('label.enter_password')}
        description={translate.get('label.two_factor_auth_enter_password')}
      >
        <AppForm onSubmitted={submit}>
          <PasswordOwner mobileNumber={state.phoneNumber?.fullNumber} />
          <PasswordField
            ref={field}
            hint={translate.get('label.enter_your_password')}
            autoComplete="current-password"
            value={password}
            onChanged={setPassword}
            enabled={!isBusy}
          />
        </AppForm>
        <Button
          variant="filled"
          disabled={isBusy || !password}
          startIcon={<BusyIcon icon={CheckRounded} isBusy={isBusy} />}
          onClick={submit}
        >
          {translate.get('label.verify')}
        </Button>
        <Button
          disabled={isBusy}
          startIcon={<HelpOutlineRounded />}
          onClick={() => navigator.push(() => routes.buildPasswordRecovery(state.phoneNumber))}
        >
          {translate.get('label.forgot_password')}
        </Button>
        <Button
          disabled={isBusy}
          startIcon={<ArrowBackRounded sx={mirroredIcon} />}
          onClick={() => {
            // After a refused password the status is already 'initial', so this reset changes no
            // status and the listener above does nothing. That is why the pages are closed
            // explicitly on the next line.
            cubit.reset()
            navigator.popToFirst()
          }}
        >
          {translate.get('label.back')}
        </Button>
      </StepContent>
    </AppScaffold>
  )
}
