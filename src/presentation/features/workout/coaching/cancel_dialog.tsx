import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { LengthMeter } from '@/presentation/shared/forms/length_meter'

const longestReason = 1000

function CancelDialog() {
  const translate = useTranslate()
  const close = useClose<string>()
  const form = useAppForm()
  const [text, setText] = useState('')
  const reason = text.trim()
  return (
    <AppForm form={form}>
      <DialogTitle>{translate.get('workout.cancel.title')}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium" sx={{ paddingBottom: '20px' }}>
          {translate.get('workout.cancel.explanation')}
        </Typography>
        <AppTextField
          autoFocus
          multiline
          minRows={2}
          maxRows={4}
          maxLength={longestReason}
          label={translate.get('workout.cancel.reason')}
          value={text}
          onChanged={setText}
        />
        <LengthMeter length={text.length} maxLength={longestReason} />
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" onClick={() => close()}>
          {translate.get('label.back')}
        </Button>
        <Button variant="filled" color="error" disabled={!reason} onClick={() => close(reason)}>
          {translate.get('workout.details.action.cancel')}
        </Button>
      </DialogActions>
    </AppForm>
  )
}

/** Asks a coach why they end their supervision. Returns the reason, or undefined if they do not end it. */
export const askForCancellation = (navigator: AppNavigator): Promise<string | undefined> =>
  navigator.push<string>(() => <CancelDialog />, { kind: 'dialog' })
