import InfoOutlined from '@mui/icons-material/InfoOutlined'
import { Box, IconButton, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { type EditorStep, editorSteps } from '@/domain/workout/programs/program_draft_repository'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'

interface StepTitleProps {
  step: EditorStep
  /** Shown instead of the step's title while a part of the program is open. */
  children?: ReactNode
}

/** The title of a step, with a button that explains it. */
export function StepTitle({ step, children }: StepTitleProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const number = editorSteps.indexOf(step)
  const explain = () => {
    const label = translate.get('workout.editor.guide')
    void navigator.push(() => <StepGuide number={number} />, { kind: 'sheet', label })
  }
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
      <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
        {children ?? (
          <Typography variant="titleLarge" component="h2" sx={{ fontWeight: 700 }}>
            {translate.getByName(`workout.editor.title_${number}`)}
          </Typography>
        )}
      </Box>
      <IconButton aria-label={translate.get('workout.editor.guide')} onClick={explain}>
        <InfoOutlined />
      </IconButton>
    </Box>
  )
}

function StepGuide({ number }: { number: number }) {
  const translate = useTranslate()
  return (
    <Box sx={{ padding: '0 20px calc(24px + env(safe-area-inset-bottom))' }}>
      <SheetHandle />
      <Typography variant="titleLarge" component="h2" sx={{ marginBottom: '12px' }}>
        {translate.getByName(`workout.editor.guide_title_${number}`)}
      </Typography>
      <Typography>{translate.getByName(`workout.editor.guide_body_${number}`)}</Typography>
    </Box>
  )
}
