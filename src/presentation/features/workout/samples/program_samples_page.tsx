import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import MenuBookOutlined from '@mui/icons-material/MenuBookOutlined'
import { Box, ButtonBase, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProgramPreviewPage } from '../shared/program_preview_page'
import { type SampleId, sampleIds, writeSample } from './program_samples'

/** Small programs that show a coach how rounds, sets and connected rows work. They cannot be edited or assigned. */
export function ProgramSamplesPage() {
  const translate = useTranslate()
  const navigator = useNavigator()
  return (
    <AppScaffold title={translate.get('workout.samples.title')}>
      <Stack spacing="12px" sx={{ maxWidth: 900, marginInline: 'auto', padding: '16px' }}>
        <Typography variant="bodyLarge">{translate.get('workout.samples.intro')}</Typography>
        {sampleIds.map((id) => (
          <SampleCard key={id} id={id} onOpen={() => navigator.push(() => <PreviewedSample id={id} />)} />
        ))}
      </Stack>
    </AppScaffold>
  )
}

function SampleCard({ id, onOpen }: { id: SampleId; onOpen: () => void }) {
  const translate = useTranslate()
  return (
    <ButtonBase
      onClick={onOpen}
      sx={({ roles }) => ({ ...cardStyle, backgroundColor: roles.surfaceContainerLow })}
    >
      <IconBadge icon={MenuBookOutlined} size={44} radius={14} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="titleMedium" component="h2" sx={{ fontWeight: 700 }}>
          {translate.get(`workout.samples.${id}.title`)}
        </Typography>
        <Typography variant="bodyMedium" sx={{ marginTop: '4px' }}>
          {translate.get(`workout.samples.${id}.goal`)}
        </Typography>
        <Typography
          variant="bodySmall"
          sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurfaceVariant })}
        >
          {translate.get(`workout.samples.${id}.summary`)}
        </Typography>
        <Typography variant="labelLarge" sx={({ roles }) => ({ marginTop: '12px', color: roles.primary })}>
          {translate.get('workout.samples.view')}
        </Typography>
      </Box>
      <ChevronRightRounded
        sx={({ roles }) => ({ alignSelf: 'center', color: roles.outline, ...mirroredIcon })}
      />
    </ButtonBase>
  )
}

const cardStyle = {
  display: 'flex',
  alignItems: 'start',
  gap: '12px',
  width: '100%',
  padding: '16px',
  borderRadius: '20px',
  textAlign: 'left',
} as const

function PreviewedSample({ id }: { id: SampleId }) {
  const translate = useTranslate()
  return (
    <ProgramPreviewPage
      program={writeSample(id, translate)}
      note={translate.get(`workout.samples.${id}.explanation`)}
    />
  )
}
