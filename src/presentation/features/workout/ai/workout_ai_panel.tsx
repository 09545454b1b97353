/*
 * Takes the coach through two steps: write a request with its allowed movements and copy the
 * prompt, then paste the answer and have it read. The cubit holds the request, the answer, the
 * phase and the faults, and each input here goes back to it as a change. A changed `work` is
 * passed to `onWork`, and an answer that was read without faults becomes a draft, with which the
 * page closes once the coach applies it. While an action runs, the inputs are disabled, since the
 * cubit would ignore the changes.
 */
import CheckRounded from '@mui/icons-material/CheckRounded'
import ContentCopyRounded from '@mui/icons-material/ContentCopyRounded'
import FactCheckOutlined from '@mui/icons-material/FactCheckOutlined'
import { Box, Button, LinearProgress, Stack, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { unmirrored } from '@/core/theme/unmirrored'
import { contractLimits, type WorkoutAiDraft } from '@/domain/workout/ai/workout_ai_contract'
import type { WorkoutAiWork } from '@/domain/workout/ai/workout_ai_work'
import type { WorkoutMovement, WorkoutMovementSelection } from '@/domain/workout/movements/workout_movement'
import { programLimits } from '@/domain/workout/programs/program_limits'
import { useClose, useStayWhile } from '@/platform/navigation/navigator_view'
import { useCubitState, useEmissions, useOwned } from '@/platform/state_holders/hooks'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { TextLength } from '../shared/text_length'
import { AllowedMovements } from './allowed_movements'
import { AnswerFaults, writeReport } from './answer_faults'
import type { WorkoutAiCubit } from './workout_ai_cubit'

interface WorkoutAiPanelProps {
  createCubit: () => WorkoutAiCubit
  /**
   * Gets the movements chosen so far and must return the complete new selection, because it
   * replaces the old one. `undefined` leaves the old one as it is.
   */
  pickMovements: (chosen: readonly WorkoutMovement[]) => Promise<WorkoutMovementSelection | undefined>
  /** Called after each change, to store the request, the answer and the chosen movements. */
  onWork: (work: WorkoutAiWork) => void
}

/** A page on which a coach lets an AI assistant write a program. Closes with the program that the coach accepts. */
export function WorkoutAiPanel({ createCubit, pickMovements, onWork }: WorkoutAiPanelProps) {
  const translate = useTranslate()
  const close = useClose<WorkoutAiDraft>()
  const cubit = useOwned(createCubit)
  const { work, phase, issues, draft } = useCubitState(cubit)
  useNotices(cubit)
  // Compared by identity: a revision in the cubit builds a new `work` object, while a change of
  // phase, faults or draft alone leaves it untouched. Without the comparison, each such step would
  // store the same work again.
  useEmissions(cubit, (next, previous) => next.work !== previous.work && onWork(next.work))
  const isWorking = phase === 'working'
  useStayWhile(isWorking)
  // The code `input` is what `copyPrompt` sets for an incomplete or too long request. It concerns
  // the coach's own text and has its own notice, so it must not appear below the answer or in the
  // report to the assistant.
  const faults = issues.filter(({ code }) => code !== 'input')
  const pick = async () => {
    const selection = await pickMovements(work.movements)
    if (selection) cubit.replaceSelection(selection)
  }

  // The report is written from the same filtered list that is shown, so both agree. Copying it
  // keeps the faults in the state, so the list and this button remain afterwards, whether or not
  // the copy succeeded.
  const copyReport = (
    <Button
      fullWidth
      disabled={isWorking}
      startIcon={<ContentCopyRounded />}
      onClick={() => cubit.copyErrors(writeReport(faults, translate))}
    >
      {translate.get('workout.ai.copy_errors')}
    </Button>
  )
  // The primary button depends on the state: no action while working, closing with the draft if
  // there is one, and reading the answer otherwise. Because every accepted edit clears the draft,
  // the button falls back to reading, and a program from an earlier answer cannot be applied after
  // the text or the movements have changed.
  return (
    <AppScaffold
      title={translate.get('workout.ai.title')}
      bottom={
        <Box>
          {isWorking && <LinearProgress aria-label={translate.get('workout.ai.working')} />}
          {faults.length > 0 && <Box sx={{ padding: '8px 16px 0' }}>{copyReport}</Box>}
          <FormActionBar
            showSecondary={false}
            primaryIcon={draft ? CheckRounded : FactCheckOutlined}
            primaryLabel={translate.get(draft ? 'workout.ai.apply' : 'workout.ai.validate')}
            onPrimary={isWorking ? undefined : draft ? () => close(draft) : cubit.validate}
          />
        </Box>
      }
    >
      <Stack spacing="16px" sx={{ maxWidth: 880, marginInline: 'auto', padding: '16px' }}>
        <Typography>{translate.get('workout.ai.guide')}</Typography>
        <Step title={translate.get('workout.ai.request_step')}>
          <Box sx={wholeLabel}>
            <AppTextField
              label={translate.get('workout.ai.brief')}
              multiline
              minRows={3}
              maxRows={8}
              enabled={!isWorking}
              value={work.request}
              onChanged={(request) => cubit.write({ request })}
              helperText={
                <TextLength
                  text={work.request}
                  most={contractLimits.request}
                  tooLong="workout.ai.brief_too_long"
                />
              }
            />
          </Box>
          <AllowedMovements selection={work} enabled={!isWorking} onPick={pick} onRemove={cubit.remove} />
          <Button
            variant="outlined"
            disabled={isWorking}
            startIcon={<ContentCopyRounded />}
            onClick={cubit.copyPrompt}
          >
            {translate.get('workout.ai.copy_prompt')}
          </Button>
        </Step>
        <Step title={translate.get('workout.ai.output_step')}>
          <Box sx={codeStyle}>
            <AppTextField
              label={translate.get('workout.ai.json')}
              multiline
              rows={6}
              dir="ltr"
              autoCapitalize="off"
              autoCorrect="off"
              spellCheck={false}
              // One character more than the limit, so that a text that is cut off here still counts as too long.
              maxLength={programLimits.bytes + 1}
              enabled={!isWorking}
              value={work.answer}
              onChanged={(answer) => cubit.write({ answer })}
            />
          </Box>
          {faults.length > 0 && <AnswerFaults issues={faults} />}
        </Step>
      </Stack>
    </AppScaffold>
  )
}

/** The label is shown in full inside the empty field, on several lines if it is long. */
const wholeLabel = { '& .MuiInputLabel-root:not(.MuiInputLabel-shrink)': { whiteSpace: 'normal' } }

/**
 * `fieldSizing` lets the text area grow with its content, here from 6 to 12 line heights, after
 * which it scrolls. The left alignment goes with `dir="ltr"` on the field, as JSON reads from left
 * to right even when the page does not.
 */
const codeStyle = {
  '& textarea': {
    [unmirrored('textAlign')]: 'left',
    fieldSizing: 'content',
    minHeight: '6lh',
    maxHeight: '12lh',
  },
}

/**
 * The title is an `h2`, so that the `h3` of the faults list falls under its step in the outline of
 * headings.
 */
function Step({ title, children }: { title: string; children: ReactNode }) {
  return (
    <AppFormCard>
      <Stack spacing="16px">
        <Typography variant="titleMedium" component="h2">
          {title}
        </Typography>
        {children}
      </Stack>
    </AppFormCard>
  )
}
