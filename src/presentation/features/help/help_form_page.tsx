import SendRounded from '@mui/icons-material/SendRounded'
import { Stack } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import {
  type ReportReason,
  type ReportType,
  reportReasons,
  supportTypes,
} from '@/domain/help/help_submission'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppForm, type AppFormState, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import type { ReportTarget } from '@/presentation/shared/help/report_target'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { EvidenceCard, useIsEvidenceThere } from './evidence_card'
import type { HelpFormCubit } from './help_form_cubit'

const titles: Record<ReportType, TextKey> = {
  PersonalProfile: 'help.reportProfile',
  SportsProfile: 'help.reportSports',
  Message: 'help.reportMessage',
}

const required = (value: string | null) => (value?.trim() ? null : 'help.required')

interface HelpFormPageProps {
  createCubit: () => HelpFormCubit
}

/** The form for a support request. */
export function SupportPage({ createCubit }: HelpFormPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const form = useAppForm()
  const [type, setType] = useState<(typeof supportTypes)[number] | null>(null)
  const [subject, setSubject] = useState('')
  const [description, setDescription] = useState('')
  const { isSending } = useCubitState(cubit)
  const submit = () => {
    if (!form.validate() || !type) return
    void cubit.requestSupport({ type, subject: subject.trim(), description: description.trim() })
  }
  return (
    <HelpForm
      cubit={cubit}
      form={form}
      title="help.newSupport"
      words={subject + description}
      onSubmit={submit}
    >
      <AppDropdownField
        label={translate.get('help.type')}
        hint={translate.get('help.chooseType')}
        value={type}
        items={supportTypes.map((value) => ({ value, label: translate.get(`help.value.${value}`) }))}
        enabled={!isSending}
        validate={required}
        onChanged={setType}
      />
      <AppTextField
        label={translate.get('help.subject')}
        value={subject}
        maxLength={160}
        enabled={!isSending}
        validate={required}
        onChanged={setSubject}
      />
      <AppTextField
        label={translate.get('help.description')}
        value={description}
        multiline
        minRows={3}
        maxRows={6}
        maxLength={4000}
        enabled={!isSending}
        validate={required}
        onChanged={setDescription}
      />
    </HelpForm>
  )
}

/** The form for a report about another user or a message. */
export function ReportPage({ createCubit, target }: HelpFormPageProps & { target: ReportTarget }) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const form = useAppForm()
  const [reason, setReason] = useState<ReportReason | null>(null)
  const [description, setDescription] = useState('')
  const [hasConsent, setConsent] = useState(false)
  const { isSending, isUnavailable } = useCubitState(cubit)
  const isMessage = target.type === 'Message'
  const isThere = useIsEvidenceThere(target)
  const submit = () => {
    if (form.validate() && reason) void cubit.report(target, { reason, description: description.trim() })
  }
  return (
    <HelpForm
      cubit={cubit}
      form={form}
      title={titles[target.type]}
      words={description}
      onSubmit={isMessage && !(hasConsent && isThere) ? undefined : submit}
    >
      <AppDropdownField<ReportReason>
        label={translate.get('help.reason')}
        hint={translate.get('help.chooseReason')}
        value={reason}
        items={reportReasons[target.type].map((value) => ({
          value,
          label: translate.get(`help.value.${value}`),
        }))}
        enabled={!isSending}
        validate={required}
        onChanged={setReason}
      />
      <AppTextField
        label={translate.get('help.optionalDescription')}
        value={description}
        multiline
        minRows={3}
        maxRows={6}
        maxLength={2000}
        enabled={!isSending}
        onChanged={setDescription}
      />
      {isMessage && (
        <EvidenceCard
          message={target}
          isThere={isThere}
          isUnavailable={isUnavailable}
          hasConsent={hasConsent}
          onConsentChanged={isSending ? undefined : setConsent}
        />
      )}
    </HelpForm>
  )
}

interface HelpFormProps {
  cubit: HelpFormCubit
  form: AppFormState
  title: TextKey
  /** What the user has written and would lose if the page closed. */
  words: string
  /** Undefined while a reported message cannot be sent: it is gone, or the user has not agreed. */
  onSubmit: (() => void) | undefined
  children: ReactNode
}

function HelpForm({ cubit, form, title, words, onSubmit, children }: HelpFormProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const { isSending } = useCubitState(cubit)
  useUnsavedChanges({ isDirty: words.trim() !== '' })
  useEffects(cubit, (outcome) => {
    const isSent = outcome === 'help.sent'
    SnackBarHelper.show(translate.get(outcome), { type: isSent ? 'success' : 'error' })
    if (isSent) close()
  })
  return (
    <AppScaffold
      title={translate.get(title)}
      bottom={
        <FormActionBar
          primaryIcon={SendRounded}
          primaryLabel={translate.get(isSending ? 'help.sending' : 'label.submit')}
          busy={isSending}
          onPrimary={onSubmit}
          onSecondary={() => navigator.back()}
        />
      }
    >
      <AppForm form={form}>
        <Stack spacing="16px" sx={{ maxWidth: 600, marginInline: 'auto', padding: '16px' }}>
          {children}
        </Stack>
      </AppForm>
    </AppScaffold>
  )
}
