import AccountCircleRounded from '@mui/icons-material/AccountCircleRounded'
import HelpOutlineRounded from '@mui/icons-material/HelpOutlineRounded'
import LanguageRounded from '@mui/icons-material/LanguageRounded'
import NotificationsRounded from '@mui/icons-material/NotificationsRounded'
import { Stack } from '@mui/material'
import type { Language } from '@/core/texts/language'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { guideSilence, guideStep } from '@/presentation/shared/guide/guide_marks'
import { SettingsMenuCard } from '@/presentation/shared/layout/settings_menu_card'
import { SettingsMenuTile, SettingsSwitchTile } from '@/presentation/shared/layout/settings_menu_tile'
import { LanguageSelectionSheet, languageNames } from './language_selection_sheet'
import type { SettingsCubit } from './settings_cubit'

interface SettingsPageProps {
  createCubit: () => SettingsCubit
  /** Whether notifications also arrive while the application is closed. */
  hasPushMessages: boolean
  openAccountManagement: () => void
  openHelp: () => void
}

/** A tab of the home page. */
export function SettingsPage({
  createCubit,
  hasPushMessages,
  openAccountManagement,
  openHelp,
}: SettingsPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  useEffects(cubit, (errorKey) => SnackBarHelper.show(translate.get(errorKey), { type: 'error' }))
  const chooseLanguage = useChoice(
    () =>
      navigator.push<Language>(() => <LanguageSelectionSheet current={state.language} />, { kind: 'sheet' }),
    (chosen) => chosen !== state.language && cubit.changeLanguage(chosen),
  )
  return (
    <Stack {...guideSilence(state.changingNotifications)} spacing="16px" sx={{ padding: '24px 16px 80px' }}>
      <SettingsMenuCard>
        <SettingsMenuTile
          icon={AccountCircleRounded}
          title={translate.get('label.account_management')}
          onTap={openAccountManagement}
        />
      </SettingsMenuCard>
      <SettingsMenuCard>
        <SettingsMenuTile icon={HelpOutlineRounded} title={translate.get('help.title')} onTap={openHelp} />
      </SettingsMenuCard>
      <SettingsMenuCard>
        <SettingsMenuTile
          {...guideStep('settings.language')}
          icon={LanguageRounded}
          title={translate.get('label.language')}
          subtitle={translate.get(languageNames[state.language])}
          onTap={chooseLanguage}
        />
        <SettingsSwitchTile
          {...guideStep('settings.notifications')}
          icon={NotificationsRounded}
          title={translate.get('notifications.title')}
          description={translate.get(
            state.notificationsRefused
              ? 'settings.notifications_permission_denied'
              : hasPushMessages
                ? 'settings.notifications_all_accounts'
                : 'settings.notifications_while_open',
          )}
          hasProblem={state.notificationsRefused}
          isOn={state.notificationsEnabled}
          enabled={!state.changingNotifications}
          onChanged={(isEnabled) => cubit.changeNotifications(isEnabled)}
        />
      </SettingsMenuCard>
    </Stack>
  )
}
