import { Box, Typography } from '@mui/material'
import { useEffect, useRef } from 'react'
import { type Translate, useTranslate } from '@/core/texts/translate'
import type { WorkoutAiIssue } from '@/domain/workout/ai/workout_ai_contract'

const explain = ({ code }: WorkoutAiIssue, translate: Translate): string =>
  translate.get(`workout.ai.error.${code}`)

/** Returns a report with one line for each fault, so that the assistant can correct its answer. */
export const writeReport = (issues: readonly WorkoutAiIssue[], translate: Translate): string =>
  issues.map((issue) => `${issue.path}: ${explain(issue, translate)}`).join('\n')

/** What is wrong with the assistant's answer, and where. */
export function AnswerFaults({ issues }: { issues: readonly WorkoutAiIssue[] }) {
  const translate = useTranslate()
  const view = useRef<HTMLDivElement>(null)
  // Scrolls to the faults, because they are below the pasted answer and could be out of sight.
  useEffect(() => {
    if (issues.length > 0) view.current?.scrollIntoView({ block: 'start', behavior: 'smooth' })
  }, [issues])
  return (
    <Box ref={view} role="group" aria-label={translate.get('workout.ai.errors_limit')}>
      <Typography variant="titleSmall" component="h3" sx={({ roles }) => ({ color: roles.error })}>
        {translate.get('workout.ai.errors_limit')}
      </Typography>
      <Box component="ul" sx={{ margin: 0, padding: 0, listStyle: 'none' }}>
        {issues.map((issue) => (
          <Box component="li" key={`${issue.path} ${issue.code}`} sx={{ marginTop: '8px' }}>
            <Typography variant="bodyMedium">{explain(issue, translate)}</Typography>
            <Typography variant="bodySmall" dir="ltr" sx={pathStyle}>
              {issue.path}
            </Typography>
          </Box>
        ))}
      </Box>
    </Box>
  )
}

const pathStyle = { fontFamily: 'monospace', overflowWrap: 'anywhere' } as const
