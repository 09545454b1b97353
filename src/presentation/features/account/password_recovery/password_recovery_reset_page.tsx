/*
 * Collects the e-mailed code and the new password, checks them locally and hands them to the
 * shared cubit. The page ends in one of two ways, by a successful reset or by cancelling, and both
 * go through `leave`. A failed reset keeps the page open with everything that was typed, since the
 * entries live in this component and not in the cubit.
 */
import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import MarkEmailReadOutlined from '@mui/icons-material/MarkEmailReadOutlined'
import { Box, Button } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { NewPassword } from '@/domain/account/new_password'
import { useBackRefusal, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEmissions } from '@/platform/state_holders/hooks'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { CodeField } from '@/presentation/shared/forms/code_field'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import { PasswordOwner } from '@/presentation/shared/forms/password_owner'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import type { PasswordRecoveryCubit } from './password_recovery_cubit'
import { isPasswordRecoveryBusy } from './password_recovery_state'

/** Asks for the code from the e-mail and for the new password: the last step of recovery. */
export function PasswordRecoveryResetPage({ cubit }: { cubit: PasswordRecoveryCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const isBusy = useCubitState(cubit, isPasswordRecoveryBusy)
  // The address line is left out when this is null or empty.
  const maskedEmail = useCubitState(cubit, (state) => state.maskedEmail)
  // May be missing, for example once `startAnew` has reset the state while this page is still
  // shown.
  const phoneNumber = useCubitState(cubit, (state) => state.phoneNumber)
  const codeField = useRef<HTMLInputElement>(null)
  const passwordField = useRef<HTMLInputElement>(null)
  const [code, setCode] = useState('')
  const [password, setPassword] = useState('')
  // Only compared with `password` on submit; it is not passed to the cubit.
  const [repeated, setRepeated] = useState('')
  // Together with `leading={null}` this leaves the cancel button and a successful reset as the
  // ways out, so the recovery is properly ended by `leave`.
  useBackRefusal(true)
  // Runs once after mounting. The focus moves on to the first password field when the code is
  // complete.
  useEffect(() => codeField.current?.focus(), [])

  const leave = () => {
    // Makes a pending answer unwanted, resets the shared state and deletes the kept step, so that
    // reopening the recovery does not resume here. The 'initial' status it emits does not match
    // the condition below, so `leave` is not called again.
    cubit.startAnew()
    navigator.popToFirst()
  }
  useEmissions(cubit, ({ status }, previous) => {
    // Comparing with the previous status makes this react to the transition only, not to other
    // changes of the state.
    if (status !== previous.status && status === 'passwordReset') leave()
  })

  const submit = () => {
    const newPassword = new NewPassword(password)
    // The first problem found wins. With the code '12345' and two different passwords, only
    // 'errors.invalid_code' is shown. With '123456' and an acceptable password repeated wrongly,
    // the first two parts are falsy and 'errors.passwords_do_not_match' remains. If everything
    // fits, the last part gives false.
    const problem =
      (code.length !== 6 && 'errors.invalid_code') ||
      newPassword.violationKey ||
      (!newPassword.matches(repeated) && 'errors.passwords_do_not_match')
    // A local problem ends here without a request, so the code is not used up by a typing mistake
    // in the passwords.
    if (problem) SnackBarHelper.show(translate.get(problem), { type: 'error' })
    else cubit.resetPassword(code, password)
  }
  return (
    <AppScaffold title={translate.get('label.set_new_password')} leading={null}>
      <StepContent
        icon={MarkEmailReadOutlined}
        title={translate.get('label.enter_email_recovery_code')}
        description={
          <>
            {translate.get('label.recovery_code_sent_to_email')}
            {maskedEmail && (
              <Box
                dir="ltr"
                sx={({ roles }) => ({ marginTop: '4px', color: roles.primary, fontWeight: 600 })}
              >
                {maskedEmail}
              </Box>
            )}
          </>
        }
      >
        <AppForm onSubmitted={submit}>
          <PasswordOwner mobileNumber={phoneNumber?.fullNumber} />
          <CodeField
            ref={codeField}
            value={code}
            onChanged={setCode}
            onCompleted={() => passwordField.current?.focus()}
            enabled={!isBusy}
          />
          <PasswordField
            ref={passwordField}
            hint={translate.get('label.enter_new_password')}
            autoComplete="new-password"
            value={password}
            onChanged={setPassword}
            enabled={!isBusy}
          />
          <PasswordField
            hint={translate.get('label.confirm_new_password')}
            autoComplete="new-password"
            helperText={translate.get('label.password_min_length_hint')}
            value={repeated}
            onChanged={setRepeated}
            enabled={!isBusy}
          />
        </AppForm>
        <Button
          variant="filled"
          disabled={isBusy}
          startIcon={<BusyIcon icon={CheckRounded} isBusy={isBusy} />}
          onClick={submit}
        >
          {translate.get('label.change_password')}
        </Button>
        <Button disabled={isBusy} startIcon={<CloseRounded />} onClick={leave}>
          {translate.get('label.cancel')}
        </Button>
      </StepContent>
    </AppScaffold>
  )
}
