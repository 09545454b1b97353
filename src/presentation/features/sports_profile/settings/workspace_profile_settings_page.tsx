import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import CheckRounded from '@mui/icons-material/CheckRounded'
import HandshakeOutlined from '@mui/icons-material/HandshakeOutlined'
import ShortTextRounded from '@mui/icons-material/ShortTextRounded'
import SportsRounded from '@mui/icons-material/SportsRounded'
import SportsTennisRounded from '@mui/icons-material/SportsTennisRounded'
import WorkspacePremiumOutlined from '@mui/icons-material/WorkspacePremiumOutlined'
import { Box, IconButton, Stack, Tooltip, Typography } from '@mui/material'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { type UserWorkspace, workspaceName } from '@/domain/workspace/user_workspace'
import { useClose } from '@/platform/navigation/navigator_view'
import { equalValues } from '@/platform/state_holders/equal_values'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import { CoachStatus } from './coach_status'
import { EntryListEditor } from './entry_list_editor'
import { editOf, formOf, meaningOf, type SportsProfileForm } from './sports_profile_form'
import type { SportsProfileSettingsCubit, SportsProfileSettingsState } from './sports_profile_settings_cubit'

interface WorkspaceProfileSettingsPageProps {
  workspace: UserWorkspace
  createCubit: () => SportsProfileSettingsCubit
}

/** Lets users edit what they write about themselves in one sport. Closes with true if it was saved. */
export function WorkspaceProfileSettingsPage({ workspace, createCubit }: WorkspaceProfileSettingsPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  useNotices(cubit)
  useEffect(() => void cubit.load(), [cubit])
  const title = `${translate.get('label.workspace_settings')} · ${workspaceName(workspace, translate.language)}`
  if (state.status === 'ready') {
    return <Editor title={title} role={workspace.role} cubit={cubit} state={state} />
  }
  return (
    <AppScaffold title={title}>
      {state.status === 'failed' ? (
        <AppRetryFeedback message={translate.get(state.messageKey)} onRetry={cubit.load} />
      ) : (
        <AppShimmer>
          <Stack spacing="16px" sx={contentStyle}>
            <AppShimmerPlaceholder height={44} radius={12} />
            {[260, 140, 160].map((height) => (
              <AppShimmerPlaceholder key={height} height={height} radius={20} />
            ))}
          </Stack>
        </AppShimmer>
      )}
    </AppScaffold>
  )
}

interface EditorProps {
  title: string
  role: UserWorkspace['role']
  cubit: SportsProfileSettingsCubit
  state: SportsProfileSettingsState & { status: 'ready' }
}

function Editor({ title, role, cubit, state: { details, coach, isSaving, isChangeOpen } }: EditorProps) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  const fields = useAppForm()
  const [form, setForm] = useState(() => formOf(details))
  const change = (changes: Partial<SportsProfileForm>) => setForm((before) => ({ ...before, ...changes }))
  const isDirty = isChangeOpen || !equalValues(meaningOf(form), meaningOf(formOf(details)))
  const isMentor = role === 'mentor'

  const save = async () => {
    if (isSaving) return
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (!fields.validate()) return
    if (!isDirty) return close()
    const edit = editOf(form)
    if (!edit) {
      SnackBarHelper.show(translate.get('label.please_select_started_date'), { type: 'warning' })
      return
    }
    if (!(await cubit.save(edit))) return
    SnackBarHelper.show(translate.get('label.workspace_settings_saved'), { type: 'success' })
    close(true)
  }
  useUnsavedChanges({ isDirty, isSaving, save })

  const hint = translate.get(
    isMentor ? 'label.workspace_mentor_settings_hint' : 'label.workspace_member_settings_hint',
  )
  const saveLabel = translate.get('label.save_information')
  return (
    <AppScaffold
      title={title}
      actions={
        <Tooltip title={saveLabel}>
          <span>
            <IconButton aria-label={saveLabel} disabled={isSaving} onClick={save}>
              <BusyIcon icon={CheckRounded} isBusy={isSaving} />
            </IconButton>
          </span>
        </Tooltip>
      }
    >
      <AppForm form={fields}>
        <Stack spacing="16px" sx={contentStyle}>
          <AppSectionHeader
            icon={isMentor ? WorkspacePremiumOutlined : SportsRounded}
            title={translate.get(isMentor ? 'label.mentor' : 'workout.mentor.athlete')}
            subtitle={hint}
          />
          <AppFormCard>
            <Stack spacing="16px">
              <AppSectionHeader
                compact
                icon={BadgeOutlined}
                title={translate.get('label.basic_info')}
                subtitle={translate.get('label.basic_info_hint')}
              />
              <AppTextField
                label={translate.get('label.headline')}
                hint={translate.get('label.headline_hint')}
                leadingIcon={ShortTextRounded}
                value={form.headline}
                onChanged={(headline) => change({ headline })}
                maxLength={120}
                enabled={!isSaving}
              />
              <DateWheelPicker
                labelKey={isMentor ? 'label.coaching_experience_start' : 'label.sports_experience_start'}
                value={form.experienceStartedAt}
                onChanged={(experienceStartedAt) => change({ experienceStartedAt })}
                enabled={!isSaving}
              />
            </Stack>
          </AppFormCard>
          <AppFormCard>
            <Stack spacing="16px">
              <AppSectionHeader
                compact
                icon={isMentor ? SportsTennisRounded : HandshakeOutlined}
                title={translate.get(isMentor ? 'label.mentor_snapshot' : 'label.coach_status')}
              />
              {isMentor ? (
                <Typography variant="bodyMedium">{hint}</Typography>
              ) : (
                // Keeps its place while the coach is unknown, so that the honours below do not move under the finger.
                <Box sx={{ visibility: coach ? 'visible' : 'hidden' }}>
                  <CoachStatus
                    currentMentorId={coach?.currentMentorId ?? null}
                    currentMentorName={coach?.currentMentorName ?? null}
                  />
                </Box>
              )}
            </Stack>
          </AppFormCard>
          <AppFormCard>
            <EntryListEditor
              entries={form.honors}
              enabled={!isSaving}
              onChanged={(honors) => change({ honors })}
            />
          </AppFormCard>
        </Stack>
      </AppForm>
    </AppScaffold>
  )
}

const contentStyle = { maxWidth: 648, marginInline: 'auto', padding: '16px 24px 32px' } as const
