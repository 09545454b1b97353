import SwapHorizRounded from '@mui/icons-material/SwapHorizRounded'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { ChangePhoneCubit } from './change_phone_cubit'
import type { ChangePhoneStatus } from './change_phone_state'
import { ChangedStep, CurrentNumberStep, NewNumberCodeStep, NewNumberStep } from './change_phone_steps'

interface ChangePhonePageProps {
  createCubit: () => ChangePhoneCubit
  currentMobileNumber: string
}

/** Changes the phone number of an account. After most errors, the user starts again with the number. */
export function ChangePhonePage({ createCubit, currentMobileNumber }: ChangePhonePageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const step = useCubitState(cubit, ({ status }) => stepOf[status])
  const [number, setNumber] = useState('')

  useEffect(() => void cubit.resume(), [cubit])
  useNotices(cubit)

  return (
    <AppScaffold title={translate.get('label.change_phone_number')}>
      <StepContent
        icon={SwapHorizRounded}
        title={translate.get('label.change_phone_title')}
        description={translate.get('label.change_phone_description')}
      >
        {step === 'number' && (
          <NewNumberStep
            cubit={cubit}
            currentMobileNumber={currentMobileNumber}
            number={number}
            onNumberChanged={setNumber}
          />
        )}
        {step === 'currentCode' && (
          <CurrentNumberStep cubit={cubit} currentMobileNumber={currentMobileNumber} />
        )}
        {step === 'newCode' && <NewNumberCodeStep cubit={cubit} />}
        {step === 'changed' && <ChangedStep cubit={cubit} />}
      </StepContent>
    </AppScaffold>
  )
}

const stepOf = {
  initial: 'number',
  requestingCurrentCode: 'number',
  currentCodeRequested: 'currentCode',
  verifyingCurrentCode: 'currentCode',
  newCodeRequested: 'newCode',
  verifyingNewCode: 'newCode',
  success: 'changed',
} as const satisfies Record<ChangePhoneStatus, string>
