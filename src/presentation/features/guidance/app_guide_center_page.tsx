import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { Alert, Box, Button, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { appGuideIds } from '@/domain/guidance/app_guide'
import { useCubitState } from '@/platform/state_holders/hooks'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { AppGuideCubit } from './app_guide_cubit'
import { BackupExplanation } from './backup_explanation'

interface AppGuideCenterPageProps {
  guides: AppGuideCubit
  openBackup: () => void
}

/** Lists all guides, so that the user can repeat them. */
export function AppGuideCenterPage({ guides, openBackup }: AppGuideCenterPageProps) {
  const translate = useTranslate()
  const { failure, beginning } = useCubitState(guides)
  return (
    <AppScaffold title={translate.get('guide.center_title')}>
      <Stack spacing="12px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        <AppFormCard>
          <Typography variant="titleMedium" component="h2" sx={{ marginBottom: '8px' }}>
            {translate.get('guide.backup.title')}
          </Typography>
          <BackupExplanation />
          <Button onClick={openBackup} sx={{ marginTop: '8px' }}>
            {translate.get('guide.backup.create')}
          </Button>
        </AppFormCard>
        {failure && (
          <Alert
            severity="error"
            action={
              <Button color="inherit" onClick={guides.retry} sx={{ whiteSpace: 'nowrap' }}>
                {translate.get('label.try_again')}
              </Button>
            }
          >
            {translate.get(failure.errorKey)}
          </Alert>
        )}
        {appGuideIds.map((guide) => (
          <AppFormCard key={guide}>
            <Typography variant="titleMedium" component="h2" sx={{ marginBottom: '8px' }}>
              {translate.get(`guide.${guide}.title`)}
            </Typography>
            <Typography variant="bodyMedium">{translate.get(`guide.${guide}.description`)}</Typography>
            {guide === 'conversation' && (
              <Typography variant="bodyMedium">{translate.get('guide.choose_conversation')}</Typography>
            )}
            <Box sx={{ display: 'flex', justifyContent: 'end' }}>
              <Button
                disabled={beginning !== null}
                startIcon={<BusyIcon icon={PlayArrowRounded} isBusy={beginning === guide} />}
                onClick={() => void guides.replay(guide)}
              >
                {translate.get('guide.start')}
              </Button>
            </Box>
          </AppFormCard>
        ))}
      </Stack>
    </AppScaffold>
  )
}
