import { Box, ButtonBase, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { type EditorStep, editorSteps } from '@/domain/workout/programs/program_draft_repository'

interface StepHeaderProps {
  step: EditorStep
  onSelected: (step: EditorStep) => void
}

/** The steps of the editor, up to the current one in colour. A tap goes back to an earlier step. */
export function StepHeader({ step, onSelected }: StepHeaderProps) {
  const translate = useTranslate()
  const reached = editorSteps.indexOf(step)
  return (
    <Box
      sx={{
        display: 'flex',
        gap: '4px',
        width: '100%',
        maxWidth: 900,
        marginInline: 'auto',
        padding: '12px 16px 4px',
      }}
    >
      {editorSteps.map((each, index) => (
        <ButtonBase
          key={each}
          disabled={index > reached}
          aria-current={index === reached ? 'step' : undefined}
          onClick={() => onSelected(each)}
          sx={{ display: 'block', flex: '1 1 0', minWidth: 0, paddingBlock: '4px', borderRadius: '8px' }}
        >
          <Box
            sx={({ roles }) => ({
              height: 6,
              borderRadius: '3px',
              backgroundColor: index > reached ? roles.surfaceContainerHighest : roles.primary,
              transition: 'background-color 180ms linear',
            })}
          />
          <Typography
            variant="labelMedium"
            component="span"
            noWrap
            sx={({ roles }) => ({
              display: 'block',
              marginTop: '4px',
              color: index > reached ? roles.onSurfaceVariant : roles.primary,
              fontWeight: index > reached ? 400 : 700,
            })}
          >
            {translate.getByName(`workout.editor.step_${index}`)}
          </Typography>
        </ButtonBase>
      ))}
    </Box>
  )
}
