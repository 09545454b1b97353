import CheckRounded from '@mui/icons-material/CheckRounded'
import LockOutlined from '@mui/icons-material/LockOutlined'
import { Box, Stack, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { isIban } from '@/domain/wallet/financial_bank_account'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { FinancialPage } from '../shared/financial_page'
import { MaskedNumber } from '../shared/masked_number'
import type { BankEditorCubit } from './bank_editor_cubit'

/** Lets the user add or edit a bank account. Closes with true if it was saved. */
export function BankEditorPage({ createCubit }: { createCubit: () => BankEditorCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose<boolean>()
  const cubit = useOwned(createCubit)
  const { known, isBusy } = useCubitState(cubit)
  const { account } = cubit
  const form = useAppForm()
  const [label, setLabel] = useState(account?.label ?? '')
  const [iban, setIban] = useState('')

  const isDirty = label.trim() !== (account?.label ?? '') || iban.trim() !== ''
  const save = async () => {
    if (form.validate() && (await cubit.save({ iban, label: label.trim() }))) close(true)
  }
  useUnsavedChanges({ isDirty, isSaving: isBusy, save })

  const isEnabled = known.identity?.isEnabled === true
  return (
    <FinancialPage
      cubit={cubit}
      title={account ? 'financial.edit_bank' : 'financial.add_bank'}
      bottom={
        <FormActionBar
          primaryIcon={CheckRounded}
          onPrimary={isEnabled ? save : undefined}
          onSecondary={() => navigator.back()}
          busy={isBusy}
        />
      }
    >
      <AppFormCard>
        <AppForm form={form} onSubmitted={save}>
          <Stack spacing="16px">
            <AppTextField
              label={translate.get('financial.bank_label')}
              value={label}
              onChanged={setLabel}
              validate={(text) => (text.trim() ? null : 'financial.required_field')}
              enabled={!isBusy}
              maxLength={80}
              autoComplete="off"
            />
            {account?.isIbanLocked ? (
              <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', userSelect: 'text' }}>
                <LockOutlined sx={({ roles }) => ({ color: roles.onSurfaceVariant })} />
                <div>
                  <MaskedNumber>{account.maskedIban}</MaskedNumber>
                  <Typography variant="bodySmall">{translate.get('financial.bank_immutable')}</Typography>
                </div>
              </Box>
            ) : (
              <AppTextField
                label={translate.get('financial.iban')}
                helperText={account && <bdi dir="ltr">{account.maskedIban}</bdi>}
                value={iban}
                onChanged={setIban}
                validate={(text) =>
                  (account && text.trim() === '') || isIban(text) ? null : 'financial.invalid_iban'
                }
                enabled={!isBusy}
                maxLength={32}
                dir="ltr"
                autoCapitalize="characters"
                autoComplete="off"
              />
            )}
          </Stack>
        </AppForm>
      </AppFormCard>
      {account && !account.isIbanLocked && (
        <Typography variant="bodyMedium">{translate.get('financial.bank_edit_hint')}</Typography>
      )}
      {known.identity && !isEnabled && <Typography>{translate.get('financial.unavailable')}</Typography>}
    </FinancialPage>
  )
}
