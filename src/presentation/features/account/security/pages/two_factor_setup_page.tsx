/*
 * Shows one form that either sets the password for two-step verification or removes it, depending
 * on isEnabled. The typed values live in the component's own state; submit validates them and
 * hands them to the page's SecurityCubit. From then on the cubit's status drives the page: it
 * locks the fields, makes the button's icon busy, triggers a snack bar and, on success, closes the
 * page. The validators at the end return a text key for an error, or null for acceptable input.
 */
import CheckCircleOutlined from '@mui/icons-material/CheckCircleOutlined'
import EmailOutlined from '@mui/icons-material/EmailOutlined'
import ShieldRounded from '@mui/icons-material/ShieldRounded'
import { Button } from '@mui/material'
import { useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useEmissions, useOwned } from '@/platform/state_holders/hooks'
import { useCloseWhenDone } from '@/presentation/shared/dialogs/use_close_when_done'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import { PasswordOwner } from '@/presentation/shared/forms/password_owner'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import type { SecurityCubit } from '../security_cubit'

interface TwoFactorSetupPageProps {
  /** Whether two-step verification was on when the page was opened. The page switches it to the opposite. */
  isEnabled: boolean
  mobileNumber: string | undefined
  createCubit: () => SecurityCubit
}

/**
 * Both tables have the same keys, so the page picks one of them once and reads its texts without
 * asking for the mode again. The const assertion keeps the values as literal types instead of
 * widening them to string.
 */
const enabling = {
  title: 'label.enable_account',
  description: 'label.enable_account_description',
  password: 'label.new_password',
  submit: 'label.enable_and_activate',
  done: 'label.two_factor_enabled',
} as const
const disabling = {
  title: 'label.disable_security',
  description: 'label.disable_2fa_description',
  password: 'label.current_password',
  submit: 'label.disable',
  done: 'label.two_factor_disabled',
} as const

/**
 * Switches two-step verification on or off, by setting or removing its password. Closes with the new setting: true for
 * on.
 */
export function TwoFactorSetupPage({ isEnabled, mobileNumber, createCubit }: TwoFactorSetupPageProps) {
  const translate = useTranslate()
  const form = useAppForm()
  const cubit = useOwned(createCubit)
  const status = useCubitState(cubit, (state) => state.status)
  const [password, setPassword] = useState('')
  const [repeated, setRepeated] = useState('')
  const [email, setEmail] = useState('')
  const isDone = status === 'success'
  const isLoading = status === 'loading'
  // Success counts as busy, too. The cubit refuses a second request only while it is loading, so a
  // click between success and closing would otherwise send the change again.
  const isBusy = isLoading || isDone
  // The condition becomes true again after a failure, which brings the focus back to the password
  // for another attempt.
  const passwordField = useFocusWhen(!isBusy)
  // The isEnabled prop keeps the setting from the time of opening, so its negation is the new one:
  // opened with true, the page closes with false.
  useCloseWhenDone(isDone, !isEnabled)
  const texts = isEnabled ? disabling : enabling

  // Messages are tied to emissions and not to rendering, because a render that repeats the same
  // status must not show them again.
  useEmissions(cubit, ({ status, errorMessage }) => {
    if (status === 'success') {
      SnackBarHelper.show(translate.get(texts.done), { type: 'success' })
    } else if (status === 'failure') {
      SnackBarHelper.show(translate.get(errorMessage ?? 'errors.network'), { type: 'error' })
    }
  })
  // The password goes out exactly as typed, but the email loses its outer spaces. The repeated
  // password is only compared and never sent.
  const submit = () => {
    if (!form.validate()) return
    if (isEnabled) cubit.disable2FA(password)
    else cubit.enable2FA(password, email.trim())
  }
  return (
    <AppScaffold title={translate.get('label.two_step_verification')}>
      <StepContent
        icon={ShieldRounded}
        isWarning={isEnabled}
        title={translate.get(texts.title)}
        description={translate.get(texts.description)}
      >
        <AppForm form={form}>
          <PasswordOwner mobileNumber={mobileNumber} />
          <PasswordField
            ref={passwordField}
            label={translate.get(texts.password)}
            autoComplete={isEnabled ? 'current-password' : 'new-password'}
            value={password}
            onChanged={setPassword}
            enabled={!isBusy}
            validate={isEnabled ? findCurrentPasswordError : findNewPasswordError}
          />
          {!isEnabled && (
            <>
              <PasswordField
                label={translate.get('label.confirm_password')}
                autoComplete="new-password"
                value={repeated}
                onChanged={setRepeated}
                enabled={!isBusy}
                validate={(text) => (text === password ? null : 'label.password_mismatch')}
              />
              <AppTextField
                label={translate.get('label.recovery_email')}
                type="email"
                autoComplete="email"
                leadingIcon={EmailOutlined}
                value={email}
                onChanged={setEmail}
                enabled={!isBusy}
                validate={findEmailError}
              />
            </>
          )}
        </AppForm>
        <Button
          variant="filled"
          disabled={isBusy}
          startIcon={<BusyIcon icon={CheckCircleOutlined} isBusy={isLoading} />}
          onClick={submit}
        >
          {translate.get(texts.submit)}
        </Button>
      </StepContent>
    </AppScaffold>
  )
}

/**
 * The empty check comes first, so an empty field is reported as required and not as too short.
 * Spaces count towards the length: "12345" is too short, "123456" gives null.
 */
function findCurrentPasswordError(password: string): TextKey | null {
  if (password === '') return 'label.password_required'
  return password.length < 6 ? 'label.password_min_length' : null
}

/**
 * Puts a check for blanks before the length rule. Six spaces would satisfy
 * findCurrentPasswordError, but are refused here.
 */
function findNewPasswordError(password: string): TextKey | null {
  // The sign-in page does not accept a blank password.
  return password.trim() === '' ? 'label.password_required' : findCurrentPasswordError(password)
}

/**
 * Looks only for an at sign and a dot, wherever they are. "me@mail" is refused because it has no
 * dot. Outer spaces are tolerated here, since submit trims them.
 */
function findEmailError(email: string): TextKey | null {
  if (email.trim() === '') return 'label.email_required'
  return email.includes('@') && email.includes('.') ? null : 'label.invalid_email'
}
