import { useState } from 'react'
import { toldAs } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { parseDecimal } from '@/core/formats/numeric_input'
import { useTranslate } from '@/core/texts/translate'
import { isPossibleOneRepMax, type MovementStrength } from '@/domain/workout/records/one_rep_max'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { RecordDialog } from './record_dialog'

interface StrengthFormProps {
  movement: MovementStrength
  save: (valueKg: number) => Promise<Result<string>>
}

/** Asks for the most that somebody has lifted once, and returns the id of the saved record. */
export const askForStrength = (navigator: AppNavigator, form: StrengthFormProps) =>
  navigator.push<string>(() => <StrengthForm {...form} />, { kind: 'dialog', dismissible: false })

function StrengthForm({ movement, save }: StrengthFormProps) {
  const translate = useTranslate()
  const [text, setText] = useState('')
  const value = parseDecimal(text) ?? 0
  return (
    <RecordDialog
      title="workout.one_rep_max.add"
      save={() => save(value)}
      explain={(failure) => toldAs(failure, 'workout.one_rep_max.save_failed')}
    >
      {(isSaving) => (
        <>
          <WrittenText variant="titleMedium" component="p" sx={{ marginBottom: '16px' }}>
            {movement.name}
          </WrittenText>
          <AppTextField
            autoFocus
            label={translate.get('workout.one_rep_max.kilograms')}
            inputMode="decimal"
            enabled={!isSaving}
            value={text}
            onChanged={setText}
            validate={() => (isPossibleOneRepMax(value) ? null : 'workout.one_rep_max.invalid')}
          />
        </>
      )}
    </RecordDialog>
  )
}
