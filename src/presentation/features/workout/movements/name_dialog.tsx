import { Box, Button, DialogActions, DialogContent, DialogTitle } from '@mui/material'
import { useState } from 'react'
import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'

interface NameDialogProps<Saved> {
  title: TextKey
  label: TextKey
  initialName?: string
  /** Returns why a name cannot be used; null if it can. */
  validate?: (name: string) => TextKey | null
  /** Called with the trimmed name. After a failure, the dialog stays open. */
  save: (name: string) => Promise<Result<Saved>>
}

function NameDialog<Saved>({ title, label, initialName = '', validate, save }: NameDialogProps<Saved>) {
  const translate = useTranslate()
  const close = useClose<Saved>()
  const form = useAppForm()
  const [text, setText] = useState(initialName)
  const [isSaving, setSaving] = useState(false)
  const field = useFocusWhen(!isSaving)
  const name = text.trim()
  const submit = async () => {
    if (!name || isSaving || !form.validate()) return
    setSaving(true)
    const saved = await save(name)
    setSaving(false)
    if (saved.ok) close(saved.value)
    else SnackBarHelper.show(translate.explain(saved.failure), { type: 'error' })
  }
  return (
    <AppForm form={form} isSaving={isSaving} onSubmitted={submit}>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>
        {/* Space for the label, which is on the field's upper edge. */}
        <Box sx={{ paddingTop: '8px' }}>
          <AppTextField
            ref={field}
            label={translate.get(label)}
            value={text}
            onChanged={setText}
            maxLength={200}
            enabled={!isSaving}
            validate={() => validate?.(name) ?? null}
          />
        </Box>
      </DialogContent>
      <DialogActions>
        <Button disabled={isSaving} onClick={() => close()}>
          {translate.get('label.cancel')}
        </Button>
        <Button variant="filled" disabled={!name} loading={isSaving} onClick={submit}>
          {translate.get('label.save')}
        </Button>
      </DialogActions>
    </AppForm>
  )
}

/** Asks for the name of a movement, a category or something else. Returns the value that `save` returns. */
export const askForName = <Saved,>(
  navigator: AppNavigator,
  question: NameDialogProps<Saved>,
): Promise<Saved | undefined> => navigator.push<Saved>(() => <NameDialog {...question} />, { kind: 'dialog' })
