import { useTranslate } from '@/core/texts/translate'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { ProgramPreview, type ProgramPreviewProps } from './program_preview'

/** A program to look at. */
export function ProgramPreviewPage(preview: Omit<ProgramPreviewProps, 'top'>) {
  const translate = useTranslate()
  return (
    <AppScaffold fixed title={translate.get('workout.preview.title')}>
      <ProgramPreview {...preview} />
    </AppScaffold>
  )
}
