import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import CheckRounded from '@mui/icons-material/CheckRounded'
import EmojiEventsOutlined from '@mui/icons-material/EmojiEventsOutlined'
import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import GroupsRounded from '@mui/icons-material/GroupsRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import InsightsRounded from '@mui/icons-material/InsightsRounded'
import PrivacyTipOutlined from '@mui/icons-material/PrivacyTipOutlined'
import ShortTextRounded from '@mui/icons-material/ShortTextRounded'
import StarOutlineRounded from '@mui/icons-material/StarOutlineRounded'
import { Stack, type SvgIcon } from '@mui/material'
import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { type SportsPrivacyItem, sportsPrivacyItems } from '@/domain/sports_profile/sports_profile_actions'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { SettingsMenuCard } from '@/presentation/shared/layout/settings_menu_card'
import { SettingsSwitchTile } from '@/presentation/shared/layout/settings_menu_tile'
import { InfoNotice } from '../info_notice'
import type { SportsPrivacyCubit } from './sports_privacy_cubit'

/** Lets users choose which parts of their own sports profile everyone can see. */
export function SportsPrivacySettingsPage({ createCubit }: { createCubit: () => SportsPrivacyCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const cubit = useOwned(createCubit)
  const { restricted, stored, failure, isSaving } = useCubitState(cubit)
  useEffect(() => void cubit.load(), [cubit])
  const save = async () => {
    if (await cubit.save()) close()
  }
  const isDirty = sportsPrivacyItems.some((item) => restricted?.has(item) !== stored?.has(item))
  useUnsavedChanges({ isDirty, isSaving, save })
  return (
    <AppScaffold
      title={translate.get('sports.privacy.title')}
      bottom={
        restricted && (
          <FormActionBar
            primaryIcon={CheckRounded}
            busy={isSaving}
            onPrimary={save}
            onSecondary={() => navigator.back()}
          />
        )
      }
    >
      <Stack spacing="16px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        <InfoNotice icon={PrivacyTipOutlined} text={translate.get('sports.privacy.help')} />
        {restricted && (
          <SettingsMenuCard>
            {sportsPrivacyItems.map((item) => (
              <SettingsSwitchTile
                key={item}
                icon={icons[item]}
                title={translate.get(`sports.privacy.${item}`)}
                description={translate.get(
                  restricted.has(item) ? 'profile_privacy.restricted' : 'profile_privacy.public',
                )}
                isOn={restricted.has(item)}
                enabled={!isSaving}
                onChanged={() => cubit.toggle(item)}
              />
            ))}
          </SettingsMenuCard>
        )}
        {restricted && failure && <InfoNotice icon={ErrorOutlineRounded} text={translate.explain(failure)} />}
        {!restricted &&
          (failure ? (
            <AppRetryFeedback message={translate.explain(failure)} onRetry={cubit.load} />
          ) : (
            <AppShimmer>
              <AppShimmerPlaceholder height={sportsPrivacyItems.length * 66} radius={20} />
            </AppShimmer>
          ))}
      </Stack>
    </AppScaffold>
  )
}

const icons: Record<SportsPrivacyItem, typeof SvgIcon> = {
  headlineRestricted: ShortTextRounded,
  experienceRestricted: HistoryRounded,
  honorsRestricted: EmojiEventsOutlined,
  membershipDateRestricted: CalendarMonthOutlined,
  ratingRestricted: StarOutlineRounded,
  relationshipStatisticsRestricted: InsightsRounded,
  relationshipDetailsRestricted: GroupsRounded,
}
