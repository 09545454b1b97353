import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'

interface Progress {
  done: number
  total: number
}

/** Asks for confirmation before a run is finished, and for notes about it. */
function FinishRunDialog({ done, total }: Progress) {
  const translate = useTranslate()
  const close = useClose<string>()
  const form = useAppForm()
  const [notes, setNotes] = useState('')
  const isComplete = total > 0 && done === total
  return (
    <AppForm form={form}>
      <DialogTitle>{translate.get('workout.execution.finish_title')}</DialogTitle>
      <DialogContent>
        <Typography sx={{ marginBottom: '16px' }}>
          {translate.get('workout.execution.rows_summary', { logged: done, remaining: total - done })}
        </Typography>
        <AppTextField
          label={translate.get('workout.report.notes')}
          value={notes}
          onChanged={setNotes}
          multiline
          minRows={2}
          maxRows={4}
          maxLength={1000}
        />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.back')}</Button>
        <Button variant="contained" onClick={() => close(notes)}>
          {translate.get(
            isComplete ? 'workout.execution.finish_complete' : 'workout.execution.finish_incomplete',
          )}
        </Button>
      </DialogActions>
    </AppForm>
  )
}

/** Returns the notes, which may be empty; undefined if the run continues. */
export const askToFinish = (navigator: AppNavigator, progress: Progress): Promise<string | undefined> =>
  navigator.push<string>(() => <FinishRunDialog {...progress} />, { kind: 'dialog' })
