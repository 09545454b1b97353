import EnhancedEncryptionRounded from '@mui/icons-material/EnhancedEncryptionRounded'
import KeyOffRounded from '@mui/icons-material/KeyOffRounded'
import RestoreRounded from '@mui/icons-material/RestoreRounded'
import WarningAmberRounded from '@mui/icons-material/WarningAmberRounded'
import { Box, Button, Checkbox, CircularProgress, FormControlLabel, Typography } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { RecoverOrResetIdentityParams } from '@/application/keys/recover_or_reset_identity_use_case'
import { askToRepeat, type Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { BackupPassword } from '@/domain/keys/backup_password'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import { useBackRefusal, useClose, useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm } from '@/presentation/shared/forms/app_form'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { PasswordField } from '@/presentation/shared/forms/password_field'
import { PasswordOwner } from '@/presentation/shared/forms/password_owner'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { StepContent } from '@/presentation/shared/layout/step_content'

interface IdentityRecoveryPageProps {
  mobileNumber: string | undefined
  initialAction: IdentityRecoveryAction
  recoverOrReset: (params: RecoverOrResetIdentityParams) => Promise<Result<void>>
  /** Called after success. The page closes when its promise has resolved. */
  onRecovered: () => Promise<unknown>
  /** Buttons to switch to another account or to sign out, for users who do not know the password. */
  exits: ReactNode
}

const looks = {
  recover: {
    icon: EnhancedEncryptionRounded,
    segment: { icon: RestoreRounded, label: 'label.identity_recover' },
    password: 'label.identity_backup_password',
    helper: 'label.identity_recovery_password_helper',
    submit: 'label.identity_recover',
  },
  reset: {
    icon: KeyOffRounded,
    segment: { icon: WarningAmberRounded, label: 'label.identity_reset' },
    password: 'label.identity_new_password',
    helper: 'label.identity_reset_password_helper',
    submit: 'label.identity_reset_confirm',
  },
} as const

/**
 * Restores the account's key on a device that lacks it, or replaces it with a new one. "Back" does not close the page.
 */
export function IdentityRecoveryPage({
  mobileNumber,
  initialAction,
  recoverOrReset,
  onRecovered,
  exits,
}: IdentityRecoveryPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const close = useClose<boolean>()
  const [action, setAction] = useState(initialAction)
  const [password, setPassword] = useState('')
  const [lossConfirmed, setLossConfirmed] = useState(false)
  const [isSubmitting, setSubmitting] = useState(false)
  useBackRefusal(true)
  const look = looks[action]

  const choose = (chosen: IdentityRecoveryAction) => {
    if (chosen === action) return
    setAction(chosen)
    setPassword('')
    setLossConfirmed(false)
  }
  const isOpen = () => navigator.isOpen(route)
  const showError = (key: TextKey) => SnackBarHelper.show(translate.get(key), { type: 'error' })
  const submit = async () => {
    if (isSubmitting) return
    if (password.trim() === '') return showError('warnings.password_required')
    if (action === 'reset') {
      const { violationKey } = new BackupPassword(password.trim())
      if (violationKey) return showError(violationKey)
      if (!lossConfirmed) return showError('errors.identity.reset_not_confirmed')
      const confirmation = (
        <ConfirmationDialog
          title="label.identity_reset_warning_title"
          message="label.identity_reset_warning_description"
          confirm="label.identity_reset_confirm"
          isDestructive
        />
      )
      const options = { kind: 'dialog', dismissible: false } as const
      const isConfirmed = await navigator.push<boolean>(() => confirmation, options)
      if (!isConfirmed || !isOpen()) return
    }
    setSubmitting(true)
    try {
      const result = await recoverOrReset({ action, password: password.trim(), lossConfirmed })
      if (result.ok) {
        // Called even if the page has been closed meanwhile, because the account has its key now.
        await onRecovered()
        close(true)
      } else if (isOpen()) showError(explain(askToRepeat(result.failure), action))
    } finally {
      setSubmitting(false)
    }
  }

  return (
    <AppScaffold title={translate.get('label.identity_recovery_title')} leading={null}>
      <StepContent
        icon={look.icon}
        isWarning={action === 'reset'}
        description={
          <>
            {translate.get('label.identity_recovery_description')}
            {initialAction === 'recover' ? (
              ` ${translate.get('label.identity_recovery_ways')}`
            ) : (
              <>
                <Box sx={({ roles }) => ({ marginTop: '16px', color: roles.error, fontWeight: 700 })}>
                  {translate.get('label.identity_no_backup_notice')}
                </Box>
                <Box sx={{ marginTop: '16px' }}>{translate.get('errors.identity.web_no_backup')}</Box>
              </>
            )}
          </>
        }
      >
        <AppSegmentedSwitch
          values={['recover', 'reset']}
          selected={action}
          labelOf={(value) => translate.get(looks[value].segment.label)}
          iconOf={(value) => looks[value].segment.icon}
          onChanged={choose}
          enabled={!isSubmitting}
        />
        <AppForm onSubmitted={submit}>
          <PasswordOwner mobileNumber={mobileNumber} isForBackup />
          <PasswordField
            label={translate.get(look.password)}
            helperText={translate.get(look.helper)}
            autoComplete={action === 'reset' ? 'new-password' : 'current-password'}
            value={password}
            onChanged={setPassword}
            enabled={!isSubmitting}
          />
        </AppForm>
        {action === 'reset' && (
          <LossWarning isConfirmed={lossConfirmed} onChanged={setLossConfirmed} enabled={!isSubmitting} />
        )}
        <Button
          variant="filled"
          color={action === 'reset' ? 'error' : 'primary'}
          disabled={isSubmitting}
          aria-label={translate.get(look.submit)}
          onClick={submit}
        >
          {isSubmitting ? <CircularProgress size={24} /> : translate.get(look.submit)}
        </Button>
        {exits}
      </StepContent>
    </AppScaffold>
  )
}

/**
 * Returns the error message. A wrong password is reported as a key mismatch, whose own message only hints at the
 * password.
 */
function explain({ messageKey }: Pick<Failure, 'messageKey'>, action: IdentityRecoveryAction): TextKey {
  const isWrongPassword = action === 'recover' && messageKey === 'errors.crypto.key_mismatch'
  return isWrongPassword ? 'errors.identity.wrong_backup_password' : messageKey
}

interface LossWarningProps {
  isConfirmed: boolean
  onChanged: (isConfirmed: boolean) => void
  enabled: boolean
}

/** Explains what the user loses with a new key, and asks them to accept it. */
function LossWarning({ isConfirmed, onChanged, enabled }: LossWarningProps) {
  const translate = useTranslate()
  return (
    <Box
      sx={({ roles }) => ({
        padding: '16px 16px 4px',
        border: `1px solid ${withAlpha(roles.error, 0.4)}`,
        borderRadius: '16px',
        backgroundColor: withAlpha(roles.error, 0.08),
        textAlign: 'start',
      })}
    >
      <Typography
        component="h2"
        variant="titleSmall"
        sx={({ roles }) => ({ color: roles.error, fontWeight: 700 })}
      >
        {translate.get('label.identity_reset_warning_title')}
      </Typography>
      <Typography variant="bodyMedium" sx={{ marginTop: '4px' }}>
        {translate.get('label.identity_reset_warning_description')}
      </Typography>
      <FormControlLabel
        control={
          <Checkbox
            checked={isConfirmed}
            onChange={(_, isChecked) => onChanged(isChecked)}
            disabled={!enabled}
          />
        }
        label={
          <Typography variant="bodyMedium" component="span">
            {translate.get('label.identity_reset_confirm_loss')}
          </Typography>
        }
        sx={{ marginBlock: '8px' }}
      />
    </Box>
  )
}
