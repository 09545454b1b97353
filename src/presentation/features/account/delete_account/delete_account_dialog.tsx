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
import { useBlocState, useEmissions, useOwned } from '@/platform/bloc/hooks'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useBackRefusal, useClose } from '@/platform/navigation/navigator_view'
import { CodeField } from '@/presentation/shared/forms/code_field'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { DeleteAccountBloc } from './delete_account_bloc'
import { DeleteAccountOtpRequested, DeleteAccountRequested } from './delete_account_event'

/** Deletes an account for good, once a code has proved that its owner wants it. */
export function DeleteAccountDialog({ createBloc }: { createBloc: () => DeleteAccountBloc }) {
  const translate = useTranslate()
  const close = useClose()
  const bloc = useOwned(createBloc)
  const { status, otpToken } = useBlocState(bloc)
  const [code, setCode] = useState('')
  useBackRefusal(true)

  useNotices(bloc)
  useEmissions(bloc, ({ status }) => status === 'success' && close())

  const wantsCode = otpToken !== null
  const isDeleting = status === 'loading'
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
              onCompleted={(typed) => bloc.add(new DeleteAccountRequested(typed))}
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
          variant="contained"
          color="error"
          disabled={isBusy}
          startIcon={isBusy && <CircularProgress size={20} thickness={4.4} />}
          onClick={() =>
            bloc.add(wantsCode ? new DeleteAccountRequested(code) : new DeleteAccountOtpRequested())
          }
        >
          {translate.get(wantsCode ? 'label.delete' : 'label.send_code')}
        </Button>
      </DialogActions>
    </>
  )
}

DeleteAccountDialog.show = (navigator: AppNavigator, createBloc: () => DeleteAccountBloc): Promise<void> =>
  navigator.push(() => <DeleteAccountDialog createBloc={createBloc} />, {
    kind: 'dialog',
    dismissible: false,
  })
