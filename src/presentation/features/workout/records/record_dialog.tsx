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
  /** Returns null if there is nothing to save yet, after it has told the user. */
  save: () => Promise<Result<Saved>> | null
  /** Returns the text for a failure to save. */
  explain: (failure: Failure) => TextKey
  /** The fields. */
  children: (isSaving: boolean) => ReactNode
}

/** A dialog for a new record. Closes with the value that `save` returns, and stays open after a failure. */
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
