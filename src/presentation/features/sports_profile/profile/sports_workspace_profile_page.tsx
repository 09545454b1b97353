import PrivacyTipOutlined from '@mui/icons-material/PrivacyTipOutlined'
import SportsRounded from '@mui/icons-material/SportsRounded'
import { IconButton, Stack, Tooltip } from '@mui/material'
import { type ReactNode, useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { SportsProfileActionsRepository } from '@/domain/sports_profile/sports_profile_actions'
import type { SportsWorkspaceProfile } from '@/domain/sports_profile/sports_workspace_profile'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { SportsPrivacyCubit } from '../actions/sports_privacy_cubit'
import { SportsPrivacySettingsPage } from '../actions/sports_privacy_settings_page'
import { useRelationshipReports } from '../relationship/use_relationship_reports'
import { ProfileMenu } from './profile_menu'
import { ProfileParts } from './profile_parts'
import { RelationshipHeader } from './relationship_header'
import { SportsFieldPicker } from './sports_field_picker'
import { fieldNameOf, type SportsField } from './sports_fields'
import { type SportsProfileCubit, shownRoleOf } from './sports_profile_cubit'
import { SportsProfileSkeleton } from './sports_profile_skeleton'

interface SportsWorkspaceProfilePageProps {
  /** The account of the viewer. */
  accountId: string
  userId: string
  /** The sports for which the user's profile can be shown. */
  fields: readonly SportsField[]
  createCubit: () => SportsProfileCubit
  /** Its requests are sent on behalf of the account. */
  actions: SportsProfileActionsRepository
}

const fiveMinutes = 300_000

/** The profile of a user in their sports, with the viewer's relationship to them. */
export function SportsWorkspaceProfilePage({
  accountId,
  userId,
  fields,
  createCubit,
  actions,
}: SportsWorkspaceProfilePageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { categoryId, profile, failure, directory } = useCubitState(cubit)
  const { workspaces } = useWorkspaces(accountId)
  const hasGone = useProfile(userId).profile?.isDeleted === true
  const isDeleted = hasGone || profile?.isDeleted === true
  useEffects(cubit, useRelationshipReports(accountId))
  useLoadInFront(cubit.load)

  const names = { language: translate.language, workspaces, directory }
  const named = fields.map((field) => ({ ...field, known: fieldNameOf(field, names) }))
  const isUnnamed = named.some(({ known }) => known === null)
  useEffect(() => {
    if (isUnnamed) void cubit.loadDirectory()
  }, [cubit, isUnnamed])

  const header = (
    <RelationshipHeader accountId={accountId} userId={userId} isDeleted={isDeleted} cubit={cubit} />
  )
  const content = (): ReactNode => {
    if (isDeleted) return header
    if (categoryId === null) {
      return (
        <>
          {header}
          <AppFeedback
            icon={SportsRounded}
            title={translate.get('label.sports_profile_no_workspace')}
            message={translate.get('label.sports_profile_no_workspace_description')}
          />
        </>
      )
    }
    if (profile) {
      return (
        <>
          {header}
          <ProfileParts accountId={accountId} profile={profile} cubit={cubit} actions={actions} />
        </>
      )
    }
    if (!failure) return <SportsProfileSkeleton />
    return (
      <>
        {header}
        <AppRetryFeedback message={translate.explain(failure)} onRetry={cubit.load} />
      </>
    )
  }
  return (
    <AppScaffold
      title={translate.get('label.workspace_profile')}
      actions={
        profile &&
        !isDeleted && (
          <ProfileActions accountId={accountId} profile={profile} cubit={cubit} actions={actions} />
        )
      }
    >
      <ProfileRefreshScope showWorkspaceNames maxAge={fiveMinutes}>
        <PullToRefresh onRefresh={cubit.load}>
          <Stack spacing="12px" sx={{ maxWidth: 1064, marginInline: 'auto', padding: '12px' }}>
            {categoryId !== null && (
              <SportsFieldPicker
                fields={named.map(({ id, name, known }) => ({
                  id,
                  label:
                    known ??
                    (name && name !== id ? name : null) ??
                    (id === categoryId ? profile?.categoryName : null) ??
                    translate.get('label.not_available'),
                }))}
                selectedId={categoryId}
                onSelected={cubit.showSport}
              />
            )}
            {content()}
          </Stack>
        </PullToRefresh>
      </ProfileRefreshScope>
    </AppScaffold>
  )
}

interface ProfileActionsProps extends Pick<SportsWorkspaceProfilePageProps, 'accountId' | 'actions'> {
  profile: SportsWorkspaceProfile
  cubit: SportsProfileCubit
}

/** The button in the title bar: opens the privacy settings of the viewer's own profile, or the menu of another one. */
function ProfileActions({ accountId, profile, cubit, actions }: ProfileActionsProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const help = useService(HelpRouteBuilder)
  const role = useCubitState(cubit, shownRoleOf)
  if (!role) return null
  const { userId, categoryId } = profile
  if (userId !== accountId) {
    const target = {
      type: 'SportsProfile',
      userId,
      categoryId,
      role: role === 'mentor' ? 'Mentor' : 'Member',
    } as const
    return <ProfileMenu onReport={() => help.openReport(accountId, target)} />
  }
  const label = translate.get('sports.privacy.title')
  const open = () =>
    void navigator.push(() => (
      <SportsPrivacySettingsPage
        createCubit={() => new SportsPrivacyCubit({ userId, categoryId, role }, actions)}
      />
    ))
  return (
    <Tooltip title={label}>
      <IconButton aria-label={label} onClick={open}>
        <PrivacyTipOutlined />
      </IconButton>
    </Tooltip>
  )
}
