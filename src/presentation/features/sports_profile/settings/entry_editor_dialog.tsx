import NotesRounded from '@mui/icons-material/NotesRounded'
import TitleRounded from '@mui/icons-material/TitleRounded'
import { Button, DialogActions, DialogContent, DialogTitle, Stack } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkspaceProfileEntry } from '@/domain/sports_profile/sports_workspace_profile'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { YearPickerField } from '@/presentation/shared/pickers/year_picker_field'

interface EntryEditorDialogProps {
  title: string
  entry: WorkspaceProfileEntry | undefined
}

/** Lets the user write or edit an honour. Closes without a result if they cancel. */
export function EntryEditorDialog({ title: heading, entry }: EntryEditorDialogProps) {
  const translate = useTranslate()
  const close = useClose<WorkspaceProfileEntry>()
  const form = useAppForm()
  const [title, setTitle] = useState(entry?.title ?? '')
  const [description, setDescription] = useState(entry?.description ?? '')
  const [year, setYear] = useState(entry?.year ?? null)
  const submit = () => {
    if (form.validate()) close({ title: title.trim(), description: description.trim(), year })
  }
  return (
    <AppForm form={form}>
      <DialogTitle>{heading}</DialogTitle>
      <DialogContent>
        <Stack spacing="16px" sx={{ paddingTop: '8px' }}>
          <AppTextField
            label={translate.get('label.entry_title')}
            leadingIcon={TitleRounded}
            value={title}
            onChanged={setTitle}
            maxLength={100}
            validate={(text) => (text.trim() ? null : 'label.entry_title_required')}
          />
          <AppTextField
            label={translate.get('label.entry_description')}
            leadingIcon={NotesRounded}
            value={description}
            onChanged={setDescription}
            maxLength={300}
            multiline
            maxRows={3}
          />
          <YearPickerField label={translate.get('label.entry_year')} value={year} onChanged={setYear} />
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.cancel')}</Button>
        <Button variant="filled" onClick={submit}>
          {translate.get('label.save')}
        </Button>
      </DialogActions>
    </AppForm>
  )
}

EntryEditorDialog.show = (navigator: AppNavigator, props: EntryEditorDialogProps) =>
  navigator.push<WorkspaceProfileEntry>(() => <EntryEditorDialog {...props} />, {
    kind: 'dialog',
    dismissible: false,
  })
