import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import MarkEmailReadRounded from '@mui/icons-material/MarkEmailReadRounded'
import PhoneIphoneRounded from '@mui/icons-material/PhoneIphoneRounded'
import SmsOutlined from '@mui/icons-material/SmsOutlined'
import VerifiedUserRounded from '@mui/icons-material/VerifiedUserRounded'
import { Button } from '@mui/material'
import { useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { PhoneNumber } from '@/domain/account/phone_number'
import { useClose } from '@/platform/navigation/navigator_view'
import { useCubitState, useEffects } from '@/platform/state_holders/hooks'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { CodeField } from '@/presentation/shared/forms/code_field'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import { PasswordOwner } from '@/presentation/shared/forms/password_owner'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { PhoneInputField } from '../widgets/phone_input_field'
import type { ChangePhoneCubit } from './change_phone_cubit'
import { isChangePhoneBusy } from './change_phone_state'
import { InfoCard } from './info_card'

interface StepProps {
  cubit: ChangePhoneCubit
}

interface CurrentNumberStepProps extends StepProps {
  currentMobileNumber: string
}

interface NewNumberStepProps extends CurrentNumberStepProps {
  /** The national number, digits only. */
  number: string
  onNumberChanged: (number: string) => void
}

const dialCode = '+98'

export function NewNumberStep({ cubit, currentMobileNumber, number, onNumberChanged }: NewNumberStepProps) {
  const translate = useTranslate()
  const isBusy = useCubitState(cubit, isChangePhoneBusy)
  const field = useFocusWhen(!isBusy)
  // Moves the focus from the button back to the field after an error, so that the user can correct the number.
  useEffects(cubit, () => field.current?.focus())
  const submit = () => cubit.request(new PhoneNumber(dialCode, number))
  return (
    <>
      <InfoCard
        icon={PhoneIphoneRounded}
        title={translate.get('label.current_phone_number')}
        value={currentMobileNumber}
        isNumber
      />
      <InfoCard
        icon={InfoOutlined}
        title={translate.get('financial.phone_change_title')}
        value={translate.get('financial.phone_change_warning')}
      />
      <PhoneInputField
        ref={field}
        dialCode={dialCode}
        value={number}
        onChanged={onNumberChanged}
        onSubmitted={submit}
        enabled={!isBusy}
      />
      <Button
        variant="filled"
        disabled={isBusy}
        startIcon={<BusyIcon icon={SmsOutlined} isBusy={isBusy} />}
        onClick={submit}
      >
        {translate.get('label.send_code')}
      </Button>
    </>
  )
}

export function CurrentNumberStep({ cubit, currentMobileNumber }: CurrentNumberStepProps) {
  const translate = useTranslate()
  const { requiresCurrentPassword } = useCubitState(cubit)
  const isBusy = useCubitState(cubit, isChangePhoneBusy)
  const [code, setCode] = useState('')
  const [password, setPassword] = useState('')
  const passwordField = useRef<HTMLInputElement>(null)

  const submit = (typed: string) => {
    if (requiresCurrentPassword && !password) {
      SnackBarHelper.show(translate.get('label.password_required'), { type: 'error' })
      // Clears the code, because it is sent when its last digit is typed: the user types it again after the password.
      setCode('')
      passwordField.current?.focus()
      return
    }
    cubit.confirmCurrentMobile(typed, password)
  }
  return (
    <>
      <InfoCard
        icon={VerifiedUserRounded}
        title={translate.get('label.confirm_current_phone')}
        value={translate.get('label.confirm_current_phone_description')}
      />
      {requiresCurrentPassword && (
        <>
          <PasswordOwner mobileNumber={currentMobileNumber} />
          <PasswordField
            ref={passwordField}
            label={translate.get('label.current_password')}
            autoComplete="current-password"
            value={password}
            onChanged={setPassword}
            enabled={!isBusy}
          />
        </>
      )}
      <CodeField autoFocus value={code} onChanged={setCode} onCompleted={submit} enabled={!isBusy} />
    </>
  )
}

export function NewNumberCodeStep({ cubit }: StepProps) {
  const translate = useTranslate()
  const { newPhoneNumber } = useCubitState(cubit)
  const isBusy = useCubitState(cubit, isChangePhoneBusy)
  const [code, setCode] = useState('')
  // Clears the code if no answer came, so that the user can type the same code again.
  useEffects(cubit, () => setCode(''))
  return (
    <>
      <InfoCard
        icon={MarkEmailReadRounded}
        title={translate.get('label.confirm_new_phone')}
        value={newPhoneNumber?.fullNumber ?? '-'}
        isNumber
      />
      <CodeField
        autoFocus
        value={code}
        onChanged={setCode}
        onCompleted={(typed) => cubit.confirmNewMobile(typed)}
        enabled={!isBusy}
      />
    </>
  )
}

export function ChangedStep({ cubit }: StepProps) {
  const translate = useTranslate()
  const close = useClose()
  const { newPhoneNumber } = useCubitState(cubit)
  return (
    <>
      <InfoCard
        icon={CheckCircleRounded}
        title={translate.get('label.phone_changed_successfully')}
        value={newPhoneNumber?.fullNumber ?? '-'}
        isNumber
      />
      <Button variant="filled" onClick={() => close()}>
        {translate.get('label.ok')}
      </Button>
    </>
  )
}
