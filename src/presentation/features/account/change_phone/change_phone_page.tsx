import SwapHorizRounded from '@mui/icons-material/SwapHorizRounded'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useBlocState, useOwned } from '@/platform/bloc/hooks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { ChangePhoneBloc } from './change_phone_bloc'
import type { ChangePhoneStatus } from './change_phone_state'
import { ChangedStep, CurrentNumberStep, NewNumberCodeStep, NewNumberStep } from './change_phone_steps'

interface ChangePhonePageProps {
  createBloc: () => ChangePhoneBloc
  currentMobileNumber: string
}

/** Moves an account to another number. After an error it begins again with the number. */
export function ChangePhonePage({ createBloc, currentMobileNumber }: ChangePhonePageProps) {
  const translate = useTranslate()
  const bloc = useOwned(createBloc)
  const step = useBlocState(bloc, ({ status }) => stepOf[status])
  const [number, setNumber] = useState('')

  useNotices(bloc)

  return (
    <AppScaffold title={translate.get('label.change_phone_number')}>
      <StepContent
        icon={SwapHorizRounded}
        title={translate.get('label.change_phone_title')}
        description={translate.get('label.change_phone_description')}
      >
        {step === 'number' && (
          <NewNumberStep
            bloc={bloc}
            currentMobileNumber={currentMobileNumber}
            number={number}
            onNumberChanged={setNumber}
          />
        )}
        {step === 'currentCode' && <CurrentNumberStep bloc={bloc} />}
        {step === 'newCode' && <NewNumberCodeStep bloc={bloc} />}
        {step === 'changed' && <ChangedStep bloc={bloc} />}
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
