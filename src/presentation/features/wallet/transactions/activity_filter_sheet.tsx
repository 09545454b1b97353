import SearchRounded from '@mui/icons-material/SearchRounded'
import { Box, Button, Stack, Typography } from '@mui/material'
import { useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { noFilter, statusesOf, type WalletActivityFilter, withKind } from '@/domain/wallet/wallet_activity'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppFormField } from '@/presentation/shared/forms/app_form_field'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { WholeAmountFormatter } from '@/presentation/shared/forms/whole_amount_formatter'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import { WalletFilterChips } from '../shared/wallet_filter_chips'
import { filterOf, formOf } from './activity_filter_form'

const kinds = ['Purchase', 'VerificationFee', 'Refund', 'Withdrawal', 'Sale'] as const

/** Lets the user edit the filter. Closes with the new one, or without a result if they cancel. */
export function ActivityFilterSheet({ filter }: { filter: WalletActivityFilter }) {
  const translate = useTranslate()
  const close = useClose<WalletActivityFilter>()
  const fields = useAppForm()
  const [formatter] = useState(() => new WholeAmountFormatter(translate.language, 15))
  const [form, setForm] = useState(() => formOf(filter, (amount) => formatter.format(amount)))
  const change = (changes: Partial<typeof form>) => setForm((before) => ({ ...before, ...changes }))

  const apply = () => {
    if (!fields.validate()) return
    const wanted = filterOf(form)
    if (wanted) close(wanted)
    else SnackBarHelper.show(translate.get('financial.invalid_filters'), { type: 'warning' })
  }
  const amountField = (label: TextKey, name: 'minimum' | 'maximum') => (
    <AppTextField
      label={translate.get(label)}
      value={form[name]}
      onChanged={(text) => change({ [name]: text })}
      formatter={formatter}
      inputMode="numeric"
      autoComplete="off"
    />
  )
  return (
    <>
      <SheetHandle />
      <AppForm form={fields} onSubmitted={apply}>
        <Stack
          spacing="12px"
          sx={{ overflow: 'auto', padding: '0 16px calc(16px + env(safe-area-inset-bottom))' }}
        >
          <Typography variant="titleLarge" component="h2">
            {translate.get('label.filters')}
          </Typography>
          <AppFormField value={form.kind}>
            <Typography variant="titleSmall" component="h3">
              {translate.get('financial.type')}
            </Typography>
            <WalletFilterChips
              label={translate.get('financial.type')}
              values={kinds}
              selected={form.kind}
              texts="financial.kind."
              onSelected={(kind) => change({ kind, status: withKind({ ...noFilter, ...form }, kind).status })}
            />
          </AppFormField>
          <AppFormField value={form.status}>
            <Typography variant="titleSmall" component="h3">
              {translate.get('financial.status_label')}
            </Typography>
            <WalletFilterChips
              label={translate.get('financial.status_label')}
              values={statusesOf(form.kind)}
              selected={form.status}
              texts="financial.status."
              onSelected={(status) => change({ status })}
            />
          </AppFormField>
          <AppTextField
            label={translate.get('financial.search')}
            leadingIcon={SearchRounded}
            value={form.search}
            onChanged={(search) => change({ search })}
            maxLength={100}
            autoComplete="off"
          />
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '12px', '& > *': { flex: '1 1 12rem' } }}>
            {amountField('financial.minimum_filter', 'minimum')}
            {amountField('financial.maximum_filter', 'maximum')}
          </Box>
          <DateWheelPicker
            labelKey="financial.from_date"
            value={form.firstDay}
            onChanged={(firstDay) => change({ firstDay })}
          />
          <DateWheelPicker
            labelKey="financial.to_date"
            value={form.lastDay}
            onChanged={(lastDay) => change({ lastDay })}
          />
          <Button
            disabled={!form.firstDay && !form.lastDay}
            onClick={() => change({ firstDay: null, lastDay: null })}
            sx={{ alignSelf: 'end' }}
          >
            {translate.get('financial.clear_dates')}
          </Button>
          <Button variant="filled" onClick={apply}>
            {translate.get('label.apply_filters')}
          </Button>
          <Button onClick={() => close(noFilter)}>{translate.get('financial.clear_filters')}</Button>
        </Stack>
      </AppForm>
    </>
  )
}

ActivityFilterSheet.show = (navigator: AppNavigator, filter: WalletActivityFilter) =>
  navigator.push<WalletActivityFilter>(() => <ActivityFilterSheet filter={filter} />, { kind: 'sheet' })
