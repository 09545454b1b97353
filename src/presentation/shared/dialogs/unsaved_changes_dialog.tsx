import BookmarkBorderRounded from '@mui/icons-material/BookmarkBorderRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import DeleteSweepOutlined from '@mui/icons-material/DeleteSweepOutlined'
import EditOutlined from '@mui/icons-material/EditOutlined'
import SaveRounded from '@mui/icons-material/SaveRounded'
import { Box, Button, DialogActions, DialogContent, DialogTitle, IconButton, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator, Route } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

/** `keep`: the changes stay as a draft. */
export type UnsavedChangesAction = 'save' | 'discard' | 'keep'

interface UnsavedChangesOptions {
  /** Offers to continue editing instead of saving, for example because the form cannot be saved yet. */
  continueEditing?: boolean
  /** Offers to leave the form and to keep the changes as a draft, which is there when the user comes back. */
  canKeep?: boolean
}

/** Asks what to do with unsaved changes. Without an answer, the user stays in the form. */
export function UnsavedChangesDialog({ continueEditing = false, canKeep = false }: UnsavedChangesOptions) {
  const translate = useTranslate()
  const close = useClose<UnsavedChangesAction>()
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', paddingInlineEnd: '24px' }}>
        <DialogTitle sx={{ flex: 1 }}>{translate.get('label.unsaved_changes')}</DialogTitle>
        <IconButton aria-label={translate.get('label.continue_editing')} onClick={() => close()}>
          <CloseRounded />
        </IconButton>
      </Box>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get('label.unsaved_changes_message')}</Typography>
      </DialogContent>
      <DialogActions disableSpacing sx={{ flexWrap: 'wrap' }}>
        {canKeep && (
          <Button startIcon={<BookmarkBorderRounded />} onClick={() => close('keep')}>
            {translate.get('label.continue_later')}
          </Button>
        )}
        <Button variant="outlined" startIcon={<DeleteSweepOutlined />} onClick={() => close('discard')}>
          {translate.get('label.discard_changes')}
        </Button>
        {continueEditing ? (
          <Button variant="filled" startIcon={<EditOutlined />} onClick={() => close()}>
            {translate.get('label.continue_editing')}
          </Button>
        ) : (
          <Button variant="filled" startIcon={<SaveRounded />} onClick={() => close('save')}>
            {translate.get('label.save')}
          </Button>
        )}
      </DialogActions>
    </>
  )
}

/** `route` has the changes. When it closes, for example because the text has been sent, the dialog closes, too. */
UnsavedChangesDialog.show = (
  navigator: AppNavigator,
  options: UnsavedChangesOptions = {},
  route: Route | null = null,
) => {
  const question = navigator.open<UnsavedChangesAction>(() => <UnsavedChangesDialog {...options} />, {
    kind: 'dialog',
  })
  void route?.result.then(() => navigator.close(question))
  return question.result
}
