import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import { Button, DialogActions, DialogContent, DialogTitle, Stack } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { weekdayKey, weekdays } from '@/domain/workout/programs/program_schedule'
import type { WorkoutProgramSession, WorkoutSection } from '@/domain/workout/programs/program_tree'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { DurationField } from './duration_field'

type SessionDetails = Pick<WorkoutProgramSession, 'name' | 'dayOfWeek'>
type SectionDetails = Pick<WorkoutSection, 'name' | 'restAfterSectionSeconds'>

/** Asks for the name of a session and, in weekly programs, for its day. Without `session`, for a new one. */
export const askForSession = (
  navigator: AppNavigator,
  isWeekly: boolean,
  session: SessionDetails = { name: '', dayOfWeek: null },
): Promise<SessionDetails | undefined> =>
  navigator.push<SessionDetails>(() => <SessionDialog start={session} isWeekly={isWeekly} />, {
    kind: 'dialog',
  })

export const askForSection = (
  navigator: AppNavigator,
  section: SectionDetails = { name: '', restAfterSectionSeconds: 0 },
): Promise<SectionDetails | undefined> =>
  navigator.push<SectionDetails>(() => <SectionDialog start={section} />, { kind: 'dialog' })

function SessionDialog({ start, isWeekly }: { start: SessionDetails; isWeekly: boolean }) {
  const translate = useTranslate()
  const close = useClose<SessionDetails>()
  const [dayOfWeek, setDay] = useState(start.dayOfWeek)
  return (
    <PartDialog
      title="workout.editor.session_name"
      startName={start.name}
      onSaved={(name) => close({ name, dayOfWeek })}
    >
      {isWeekly && (
        <AppDropdownField
          label={translate.get('workout.program.day')}
          hint={translate.get('workout.program.choose_day')}
          leadingIcon={CalendarMonthOutlined}
          value={dayOfWeek}
          items={weekdays.map((day) => ({ value: Number(day), label: translate.getByName(weekdayKey(day)) }))}
          onChanged={setDay}
        />
      )}
    </PartDialog>
  )
}

function SectionDialog({ start }: { start: SectionDetails }) {
  const close = useClose<SectionDetails>()
  const [restAfterSectionSeconds, setRest] = useState(start.restAfterSectionSeconds)
  return (
    <PartDialog
      title="workout.section.name"
      startName={start.name}
      onSaved={(name) => close({ name, restAfterSectionSeconds })}
    >
      <DurationField label="workout.section.rest" seconds={restAfterSectionSeconds} onChanged={setRest} />
    </PartDialog>
  )
}

interface PartDialogProps {
  title: TextKey
  startName: string
  /** Gets the trimmed name. */
  onSaved: (name: string) => void
  children: ReactNode
}

function PartDialog({ title, startName, onSaved, children }: PartDialogProps) {
  const translate = useTranslate()
  const close = useClose()
  const form = useAppForm()
  const [name, setName] = useState(startName)
  const save = () => {
    if (form.validate()) onSaved(name.trim())
  }
  return (
    <AppForm form={form} onSubmitted={save}>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>
        <Stack spacing="16px" sx={{ paddingTop: '8px' }}>
          <AppTextField
            autoFocus
            label={translate.get(title)}
            value={name}
            onChanged={setName}
            maxLength={150}
            validate={(text) => (text.trim() ? null : 'workout.program.name_required')}
          />
          {children}
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.cancel')}</Button>
        <Button variant="filled" onClick={save}>
          {translate.get('label.save')}
        </Button>
      </DialogActions>
    </AppForm>
  )
}
