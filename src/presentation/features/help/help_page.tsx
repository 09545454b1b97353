import FeedbackOutlined from '@mui/icons-material/FeedbackOutlined'
import FlagOutlined from '@mui/icons-material/FlagOutlined'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { HelpKind } from '@/domain/help/help_submission'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { SettingsMenuCard } from '@/presentation/shared/layout/settings_menu_card'
import { SettingsMenuTile } from '@/presentation/shared/layout/settings_menu_tile'

interface HelpPageProps {
  openSupport: () => void
  openHistory: (kind: HelpKind) => void
}

/** Leads to a new support request, and to the user's earlier requests and reports. */
export function HelpPage({ openSupport, openHistory }: HelpPageProps) {
  const translate = useTranslate()
  return (
    <AppScaffold title={translate.get('help.title')}>
      <Box sx={{ maxWidth: 600, marginInline: 'auto', padding: '16px' }}>
        <SettingsMenuCard>
          <SettingsMenuTile
            icon={FeedbackOutlined}
            title={translate.get('help.newSupport')}
            onTap={openSupport}
          />
          <SettingsMenuTile
            icon={HistoryRounded}
            title={translate.get('help.supportHistory')}
            onTap={() => openHistory('support')}
          />
          <SettingsMenuTile
            icon={FlagOutlined}
            title={translate.get('help.reports')}
            onTap={() => openHistory('reports')}
          />
        </SettingsMenuCard>
      </Box>
    </AppScaffold>
  )
}
