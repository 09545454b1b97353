import WarningAmberRounded from '@mui/icons-material/WarningAmberRounded'
import {
  Button,
  CircularProgress,
  DialogActions,
  DialogContent,
  DialogTitle,
  Typography,
} from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useBackRefusal, useClose, useStayWhile } from '@/platform/navigation/navigator_view'
import { useCubitState, useEmissions, useOwned } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { CodeField } from '@/presentation/shared/forms/code_field'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { DeleteAccountCubit } from './delete_account_cubit'

/** Deletes an account permanently, after the user has confirmed it with a one-time code. */
export function DeleteAccountDialog({ createCubit }: { createCubit: () => DeleteAccountCubit }) {
  const translate = useTranslate()
  const close = useClose()
  const cubit = useOwned(createCubit)
  const { status, otpToken } = useCubitState(cubit)
  const [code, setCode] = useState('')
  useBackRefusal(true)

  useNotices(cubit)
  useEmissions(cubit, ({ status }) => status === 'success' && close())

  const wantsCode = otpToken !== null
  const isDeleting = status === 'loading'
  useStayWhile(isDeleting)
  const isBusy = isDeleting || status === 'requestingOtp'
  return (
    <>
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
        <WarningAmberRounded color="error" />
        {translate.get('label.delete_account_title')}
      </DialogTitle>
      <DialogContent sx={{ maxWidth: 468 }}>
        <Typography variant="bodyMedium">{translate.get('label.delete_account_warning')}</Typography>
        {wantsCode && (
          <>
            <Typography variant="bodySmall" sx={{ marginBlock: '16px', textAlign: 'center' }}>
              {translate.get('label.delete_account_enter_code')}
            </Typography>
            <CodeField
              autoFocus
              value={code}
              onChanged={setCode}
              onCompleted={(typed) => cubit.delete(typed)}
              enabled={!isDeleting}
            />
          </>
        )}
      </DialogContent>
      <DialogActions>
        <Button disabled={isBusy} onClick={() => close()}>
          {translate.get('label.cancel')}
        </Button>
        <Button
          ref={useAimedAt(wantsCode)}
          variant="contained"
          color="error"
          disabled={isBusy}
          startIcon={isBusy && <CircularProgress size={20} thickness={4.4} />}
          onClick={() => (wantsCode ? cubit.delete(code) : cubit.requestOtp())}
        >
          {translate.get(wantsCode ? 'label.delete' : 'label.send_code')}
        </Button>
      </DialogActions>
    </>
  )
}

DeleteAccountDialog.show = (navigator: AppNavigator, createCubit: () => DeleteAccountCubit): Promise<void> =>
  navigator.push(() => <DeleteAccountDialog createCubit={createCubit} />, {
    kind: 'dialog',
    dismissible: false,
  })
