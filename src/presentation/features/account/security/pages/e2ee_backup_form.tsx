import CheckRounded from '@mui/icons-material/CheckRounded'
import CloudDoneRounded from '@mui/icons-material/CloudDoneRounded'
import CloudUploadRounded from '@mui/icons-material/CloudUploadRounded'
import KeyRounded from '@mui/icons-material/KeyRounded'
import SyncLockRounded from '@mui/icons-material/SyncLockRounded'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import { Box, Button, Switch, Typography } from '@mui/material'
import { useId, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { BackupPassword } from '@/domain/keys/backup_password'
import { useCubitState, useEmissions } from '@/platform/state_holders/hooks'
import { useCloseWhenDone } from '@/presentation/shared/dialogs/use_close_when_done'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import { PasswordOwner } from '@/presentation/shared/forms/password_owner'
import { useFocusWhen } from '@/presentation/shared/forms/use_focus_when'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'
import type { SecurityCubit } from '../security_cubit'

const creating = {
  icon: CloudUploadRounded,
  title: 'label.e2ee_backup_create_title',
  description: 'label.e2ee_backup_create_description',
  password: 'label.password',
  submit: 'label.e2ee_backup_create_confirm',
  submitIcon: CloudDoneRounded,
  done: 'label.e2ee_backup_create_success',
} as const
const changing = {
  icon: KeyRounded,
  title: 'label.e2ee_backup_change_title',
  description: 'label.e2ee_backup_change_description',
  password: 'label.new_password',
  submit: 'label.e2ee_backup_change_confirm',
  submitIcon: CheckRounded,
  done: 'label.e2ee_backup_change_success',
} as const

interface E2EEBackupFormProps {
  mobileNumber: string | undefined
  cubit: SecurityCubit
}

/** The page that creates a key backup, or changes the password of the existing one. */
export function E2EEBackupForm({ mobileNumber, cubit }: E2EEBackupFormProps) {
  const translate = useTranslate()
  const form = useAppForm()
  // Keeps its first value, so that the texts of the page do not change once the first backup is made.
  const [hadBackup] = useState(cubit.state.hasE2EEBackup)
  const status = useCubitState(cubit, (state) => state.status)
  const [password, setPassword] = useState('')
  const [repeated, setRepeated] = useState('')
  const [rotateKey, setRotateKey] = useState(false)
  const isDone = status === 'success'
  const isLoading = status === 'loading'
  const isEnabled = !isLoading && !isDone
  const passwordField = useFocusWhen(isEnabled)
  useCloseWhenDone(isDone, true)
  const look = hadBackup ? changing : creating
  const SubmitIcon = look.submitIcon

  useEmissions(cubit, ({ status, errorMessage }) => {
    if (status === 'success') {
      SnackBarHelper.show(translate.get(errorMessage ?? look.done), {
        type: errorMessage ? 'warning' : 'success',
      })
    } else if (status === 'failure') {
      SnackBarHelper.show(translate.get(errorMessage ?? 'errors.network'), { type: 'error' })
    }
  })
  const submit = () => {
    if (!form.validate()) return
    const chosen = password.trim()
    cubit.backUp(chosen, hadBackup && rotateKey)
  }
  return (
    <AppScaffold title={translate.get(look.title)}>
      <StepContent
        icon={look.icon}
        title={translate.get(look.title)}
        description={translate.get(look.description)}
      >
        {/* The user has to wait for the result of a change. If a failed one went unnoticed, they would trust a password
            that does not open the backup. They need not wait for a first backup, because the settings show whether it
            was made. */}
        <AppForm form={form} isSaving={isLoading && hadBackup}>
          <PasswordOwner mobileNumber={mobileNumber} isForBackup />
          <PasswordField
            ref={passwordField}
            label={translate.get(look.password)}
            autoComplete="new-password"
            value={password}
            onChanged={setPassword}
            enabled={isEnabled}
            validate={(text) => new BackupPassword(text.trim()).violationKey}
          />
          <PasswordField
            label={translate.get('label.confirm_password')}
            autoComplete="new-password"
            value={repeated}
            onChanged={setRepeated}
            enabled={isEnabled}
            validate={(text) => (text.trim() === password.trim() ? null : 'label.password_mismatch')}
          />
        </AppForm>
        {hadBackup && <RotateKeySwitch isOn={rotateKey} onChanged={setRotateKey} enabled={isEnabled} />}
        <Note isWarning={rotateKey}>
          {translate.get(
            rotateKey
              ? 'label.e2ee_key_rotation_warning'
              : hadBackup
                ? 'label.e2ee_backup_password_only_note'
                : 'label.e2ee_backup_security_note',
          )}
        </Note>
        <Button
          variant="filled"
          disabled={!isEnabled}
          startIcon={<BusyIcon icon={SubmitIcon} isBusy={isLoading} />}
          onClick={submit}
        >
          {translate.get(look.submit)}
        </Button>
      </StepContent>
    </AppScaffold>
  )
}

interface RotateKeySwitchProps {
  isOn: boolean
  onChanged: (isOn: boolean) => void
  enabled: boolean
}

function RotateKeySwitch({ isOn, onChanged, enabled }: RotateKeySwitchProps) {
  const translate = useTranslate()
  const titleId = useId()
  const subtitleId = useId()
  return (
    <Box component="label" sx={{ display: 'flex', alignItems: 'center', gap: '16px', textAlign: 'start' }}>
      <SyncLockRounded color={isOn ? 'error' : 'action'} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography id={titleId} component="div" variant="titleSmall">
          {translate.get('label.e2ee_rotate_key_title')}
        </Typography>
        <Typography
          id={subtitleId}
          component="div"
          variant="bodySmall"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          {translate.get('label.e2ee_rotate_key_subtitle')}
        </Typography>
      </Box>
      <Switch
        checked={isOn}
        disabled={!enabled}
        onChange={(_, wanted) => onChanged(wanted)}
        slotProps={{ input: { 'aria-labelledby': titleId, 'aria-describedby': subtitleId } }}
      />
    </Box>
  )
}

function Note({ isWarning, children }: { isWarning: boolean; children: string }) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        gap: '12px',
        padding: '16px',
        borderRadius: '16px',
        backgroundColor: withAlpha(isWarning ? roles.error : roles.primary, 0.08),
        textAlign: 'start',
      })}
    >
      <VerifiedUserOutlined color={isWarning ? 'error' : 'primary'} />
      <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurface })}>
        {children}
      </Typography>
    </Box>
  )
}
