import CheckRounded from '@mui/icons-material/CheckRounded'
import { Button, DialogActions, DialogContent, DialogTitle } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useClose } from '@/platform/navigation/navigator_view'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'

interface RecordDialogProps<Saved> {
  title: TextKey
  /** Null when there is nothing to save yet, which it has said. */
  save: () => Promise<Result<Saved>> | null
  /** What to say when it could not be saved. */
  explain: (failure: Failure) => TextKey
  /** The fields. */
  children: (isSaving: boolean) => ReactNode
}

/** For a new record. What was typed stays until it is saved. Answers what `save` does. */
export function RecordDialog<Saved>({ title, save, explain, children }: RecordDialogProps<Saved>) {
  const translate = useTranslate()
  const close = useClose<Saved>()
  const form = useAppForm()
  const [isSaving, setSaving] = useState(false)
  const submit = async () => {
    if (isSaving || !form.validate()) return
    const saving = save()
    if (!saving) return
    setSaving(true)
    const saved = await saving
    setSaving(false)
    if (saved.ok) close(saved.value)
    else SnackBarHelper.show(translate.get(explain(saved.failure)), { type: 'error' })
  }
  return (
    <AppForm form={form} isSaving={isSaving} onSubmitted={submit}>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>{children(isSaving)}</DialogContent>
      <DialogActions>
        <Button disabled={isSaving} onClick={() => close()}>
          {translate.get('label.cancel')}
        </Button>
        <Button
          variant="filled"
          disabled={isSaving}
          startIcon={<BusyIcon icon={CheckRounded} isBusy={isSaving} />}
          onClick={submit}
        >
          {translate.get(isSaving ? 'label.saving' : 'label.save')}
        </Button>
      </DialogActions>
    </AppForm>
  )
}
