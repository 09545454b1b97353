/*
 * Shows the form for the phone number and steers the recovery from the bottom of its stack of
 * pages. Submitting calls the cubit, and the cubit's status change, not the button, opens the next
 * page. The same path serves a resumed recovery, which can lead straight to the code page or to
 * the page for the new password. While another page covers this one, it opens nothing and leaves
 * the focus alone.
 */
import ArrowBackRounded from '@mui/icons-material/ArrowBackRounded'
import LockResetRounded from '@mui/icons-material/LockResetRounded'
import SmsOutlined from '@mui/icons-material/SmsOutlined'
import { Button, Typography } from '@mui/material'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { PhoneNumber } from '@/domain/account/phone_number'
import { useClose, useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useCubitState, useEmissions, useOwned } from '@/platform/state_holders/hooks'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { dialCodeLabels } from '../widgets/dial_code_labels'
import { PhoneNumberFields } from '../widgets/phone_number_fields'
import type { PasswordRecoveryCubit } from './password_recovery_cubit'
import { PasswordRecoveryResetPage } from './password_recovery_reset_page'
import { PasswordRecoverySmsCodePage } from './password_recovery_sms_code_page'
import { isPasswordRecoveryBusy } from './password_recovery_state'

interface PasswordRecoveryPageProps {
  createCubit: () => PasswordRecoveryCubit
  /** The number with which the user wants to sign in; null if it is unknown. */
  initialPhoneNumber: PhoneNumber | null
}

/** Asks for the phone number of the account: the first step of the password recovery. */
export function PasswordRecoveryPage({ createCubit, initialPhoneNumber }: PasswordRecoveryPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const close = useClose()
  // The pages opened from here receive this same instance. They lie above this page, which stays
  // in the stack as the owner while they are in use.
  const cubit = useOwned(createCubit)
  const isBusy = useCubitState(cubit, isPasswordRecoveryBusy)
  const field = useFocusWhen(!isBusy)
  // `initialPhoneNumber` counts only for the first render; afterwards the fields own the value.
  // Without it the form starts with '+98' and an empty number, which keeps the send button
  // disabled.
  const [phone, setPhone] = useState(initialPhoneNumber ?? new PhoneNumber('+98', ''))

  // If a step was kept, this changes the status and the handler below opens the matching page.
  // `void` discards the promise, because an effect may return nothing but a cleanup function.
  useEffect(() => void cubit.resume(), [cubit])
  useEmissions(cubit, ({ status, phoneNumber }, previous) => {
    // The pages that open above this one use the same cubit. While they are open, they handle its changes themselves.
    if (status === previous.status || navigator.isCovered(route)) return
    // The number is taken from the emitted state and not from `phone`, because after a resume the
    // form may show a different one.
    if (status === 'codeRequested' && phoneNumber) {
      navigator.push(() => <PasswordRecoverySmsCodePage cubit={cubit} phoneNumber={phoneNumber} />)
    } else if (status === 'smsCodeValidated') {
      // Reached after a resume. In the usual flow the SMS code page lies on top and replaces
      // itself with the reset page.
      navigator.push(() => <PasswordRecoveryResetPage cubit={cubit} />)
    }
  })
  useNotices(cubit, () => {
    // Without this check, a notice caused by a page above would pull the focus into the covered
    // form.
    if (!navigator.isCovered(route)) field.current?.focus()
  })

  // Validity is checked in `initiate`, which answers an invalid number with an error notice.
  const submit = () => cubit.initiate(phone)
  return (
    <AppScaffold title={translate.get('label.password_recovery')}>
      <StepContent
        icon={LockResetRounded}
        title={translate.get('label.password_recovery_enter_phone_number')}
        description={translate.get('label.password_recovery_description')}
      >
        <PhoneNumberFields
          ref={field}
          value={phone}
          countries={dialCodeLabels(translate)}
          enabled={!isBusy}
          onChanged={setPhone}
          onSubmitted={submit}
        />
        <Button
          variant="filled"
          disabled={isBusy || !phone.number}
          startIcon={<BusyIcon icon={SmsOutlined} isBusy={isBusy} />}
          onClick={submit}
        >
          {translate.get('label.send_recovery_code')}
        </Button>
        <Button disabled={isBusy} startIcon={<ArrowBackRounded sx={mirroredIcon} />} onClick={() => close()}>
          {translate.get('label.back')}
        </Button>
        <Typography variant="bodySmall">
          {translate.get('label.password_recovery_requires_two_factor')}
        </Typography>
      </StepContent>
    </AppScaffold>
  )
}
