import { useTranslate } from '@/core/texts/translate'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProgramPreview, type ProgramPreviewProps } from './program_preview'

export function ProgramPreviewPage(preview: Omit<ProgramPreviewProps, 'top'>) {
  const translate = useTranslate()
  return (
    <AppScaffold fixed title={translate.get('workout.preview.title')}>
      <ProgramPreview {...preview} />
    </AppScaffold>
  )
}
