import EditOutlined from '@mui/icons-material/EditOutlined'
import RepeatRounded from '@mui/icons-material/RepeatRounded'
import { Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import {
  detailFaults,
  detailLimits,
  type ProgramDraft,
  scheduleNumbers,
} from '@/domain/workout/programs/program_draft'
import { scheduleTypes } from '@/domain/workout/programs/program_schedule'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { NumberField } from '@/presentation/shared/forms/number_field'
import { scheduleLabels } from '../shared/describe_schedule'
import { TextLength } from '../shared/text_length'

interface DetailsFormProps {
  draft: ProgramDraft
  onChanged: (details: Partial<Omit<ProgramDraft, 'program' | 'sessions'>>) => void
}

const numberLabels = {
  intervalDays: 'workout.schedule.interval_days',
  repeatWeeks: 'workout.schedule.repeat_weeks',
  rotationCount: 'workout.schedule.rotation_count',
} as const

/** The fields for a program's name, description and schedule. */
export function DetailsForm({ draft, onChanged }: DetailsFormProps) {
  const translate = useTranslate()
  const { name, description, scheduleType } = draft
  return (
    <Stack spacing="16px">
      <AppFormCard>
        <Stack spacing="20px">
          <AppTextField
            label={translate.get('workout.program.name')}
            hint={translate.get('workout.editor.name_hint')}
            leadingIcon={EditOutlined}
            value={name}
            onChanged={(text) => onChanged({ name: text })}
            validate={detailFaults.name}
            helperText={
              <TextLength text={name} most={detailLimits.name} tooLong="workout.program.name_too_long" />
            }
          />
          <AppTextField
            label={translate.get('workout.program.description')}
            multiline
            minRows={3}
            maxRows={5}
            value={description}
            onChanged={(text) => onChanged({ description: text })}
            validate={detailFaults.description}
            helperText={
              <TextLength
                text={description}
                most={detailLimits.description}
                tooLong="workout.program.description_too_long"
              />
            }
          />
        </Stack>
      </AppFormCard>
      <AppFormCard>
        <Stack spacing="12px">
          <Typography variant="titleMedium" component="h3">
            {translate.get('workout.schedule.type')}
          </Typography>
          <AppDropdownField
            isNamed={false}
            label={translate.get('workout.schedule.type')}
            hint={translate.get('workout.schedule.choose_type')}
            leadingIcon={RepeatRounded}
            value={scheduleType || null}
            items={scheduleTypes.map((value) => ({
              value: String(value),
              label: translate.get(scheduleLabels[value] ?? 'workout.schedule.flexible'),
            }))}
            onChanged={(type) => onChanged({ scheduleType: type })}
            validate={(type) => detailFaults.scheduleType(type ?? '')}
          />
          <Typography variant="bodySmall">{translate.get('workout.schedule.program_level_hint')}</Typography>
          {scheduleNumbers[scheduleType]?.map((field) => (
            <NumberField
              key={field}
              isWhole
              maxLength={10}
              label={translate.get(numberLabels[field])}
              value={draft[field]}
              onChanged={(text) => onChanged({ [field]: text })}
              validate={detailFaults[field]}
            />
          ))}
        </Stack>
      </AppFormCard>
    </Stack>
  )
}
