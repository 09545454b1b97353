/*
 * Previews a training program, once filled and once empty. The sample is nested as sessions,
 * sections, blocks, sets and rows, and mixes the kinds of target and load so that one preview
 * covers them. The `section` builder is imported as `part` because this module exports a `section`
 * of its own.
 */
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import { block, section as part, row, session, set } from '@/domain/workout/programs/test/sample_program'
import type { ProgramContent } from '@/domain/workout/programs/workout_program'
import { ProgramPreview } from '@/presentation/features/workout/shared/program_preview'
import type { GallerySection } from '../section'

/**
 * The given values are spread last, so they win over the defaults: a row rests 90 seconds unless
 * it says otherwise.
 */
const movement = (name: string, values: Partial<WorkoutSetRow>) =>
  row(name, { movementName: name, restSeconds: 90, ...values })

/**
 * Shared by the two rows of set 2, which differ in their load: 75 percent of the one-rep maximum
 * against a fixed 42.5.
 */
const range = { targetType: 'repRange', targetValue: null, targetRepMin: 8, targetRepMax: 12 }

/**
 * The first session is spread into a new object to add its day to what the builder returns. The
 * second one is given no sections, so the preview also has to show a session without content.
 */
const program: ProgramContent = {
  name: 'قدرتی — دوره اول',
  description: 'سه روز در هفته؛ هر هفته کمی سنگین‌تر.',
  scheduleType: 'Weekly',
  intervalDays: null,
  repeatWeeks: 8,
  rotationCount: null,
  sessions: [
    {
      ...session(
        'بالاتنه',
        part(
          'گرم کردن',
          { restAfterSectionSeconds: 120 },
          block(
            'a',
            { name: 'آماده‌سازی' },
            set('1', movement('طناب', { targetType: 'time', targetValue: 180 })),
          ),
        ),
        part(
          'تمرین اصلی',
          {},
          block(
            'b',
            { name: 'سوپرست', roundsCount: 4, restAfterRoundSeconds: 120, restAfterGroupSeconds: 180 },
            set(
              '2',
              movement('پرس سینه هالتر', {
                ...range,
                loadType: 'percentage1rm',
                loadValue: 75,
                targetRpe: 8,
              }),
              movement('Barbell row', {
                ...range,
                loadType: 'fixed',
                loadValue: 42.5,
                notes: 'آرام پایین بیا.',
              }),
            ),
            set('3', movement('شنا سوئدی', { targetType: 'amrap', loadType: 'bodyweight' })),
          ),
        ),
      ),
      dayOfWeek: 7,
    },
    session('پایین‌تنه'),
  ],
}

function Full() {
  const noted = useTranslate().get('workout.editor.guide_body_1')
  return (
    <Box sx={{ height: 1400 }}>
      <ProgramPreview program={program} note={noted} onEditProgram={() => {}} onEditSession={() => {}} />
    </Box>
  )
}

function Empty() {
  // The overrides must follow the spread, or the sample's name and sessions would come back. The
  // weekly schedule stays, and no edit callbacks are passed.
  return (
    <Box sx={{ height: 420 }}>
      <ProgramPreview program={{ ...program, name: '', description: '', sessions: [] }} />
    </Box>
  )
}

export const section: GallerySection = {
  title: 'Programs',
  examples: { 'ProgramPreview: to be edited': Full, 'ProgramPreview: empty': Empty },
}
