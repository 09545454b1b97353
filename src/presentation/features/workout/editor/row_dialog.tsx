/*
 * Edits one row of a set in a dialog. The row is turned into form values once; the fields change
 * only this copy, and `rowFaults` supplies the check of each number field. Saving validates the
 * visible fields, builds a new row from the original and the form, and closes with it. Cancelling
 * closes without a value, so the caller gets undefined.
 */
import ExpandMoreRounded from '@mui/icons-material/ExpandMoreRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import TrackChangesRounded from '@mui/icons-material/TrackChangesRounded'
import { Button, DialogActions, DialogContent, DialogTitle, Stack } from '@mui/material'
import { useState } from 'react'
import { flushSync } from 'react-dom'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { loadTypes, targetTypes } from '@/domain/workout/programs/prescription'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { NumberField } from '@/presentation/shared/forms/number_field'
import { DurationField } from './duration_field'
import { isPercentage, type RowForm, rowFaults, rowFormOf, rowOfForm } from './row_form'

/** Lets the coach edit what a row asks for. Returns the new row, or undefined if they cancel. */
export const askForPrescription = (
  navigator: AppNavigator,
  row: WorkoutSetRow,
): Promise<WorkoutSetRow | undefined> =>
  navigator.push<WorkoutSetRow>(() => <RowDialog row={row} />, { kind: 'dialog' })

/**
 * `satisfies` ties the labels to `targetTypes`: a new target type without a label does not
 * compile, and neither does a label for an unknown type.
 */
const targetLabels = {
  reps: 'workout.target.fixed_reps',
  repRange: 'workout.target.rep_range',
  time: 'workout.target.time',
  distance: 'workout.target.distance',
  calories: 'workout.target.calories',
  amrap: 'workout.target.amrap',
  emom: 'workout.target.emom',
} as const satisfies Record<(typeof targetTypes)[number], TextKey>

/**
 * Labels for targets with a single value. 'repRange' has two fields of its own and 'amrap' has
 * none. 'emom' has a value but no entry here, so it gets the general label at the place of use.
 */
const valueLabels: Readonly<Record<string, TextKey>> = {
  reps: 'workout.set.reps_value',
  time: 'workout.set.time_value',
  distance: 'workout.set.distance_value',
  calories: 'workout.set.calories_value',
}

function RowDialog({ row }: { row: WorkoutSetRow }) {
  const translate = useTranslate()
  const close = useClose<WorkoutSetRow>()
  const appForm = useAppForm()
  // The initializer runs only for the first render, so later renders do not overwrite what the
  // coach has typed.
  const [form, setForm] = useState(() => rowFormOf(row))
  // Starts unfolded if the row already has one of the two values, so that they are not overlooked.
  // Afterwards only the button and a failed check change it.
  const [showsIntensity, setShowsIntensity] = useState(form.targetRpe !== '' || form.targetRir !== '')
  // Merges into the form of the current render. Two calls in one event would both start from the
  // same form and the second would undo the first, so values that change together belong in one
  // call, as when 'amrap' also clears the target fields.
  const change = (values: Partial<RowForm>) => setForm({ ...form, ...values })
  // `flushSync` renders the unfolded fields before the next statement. With an ordinary update
  // they would not exist yet when `validate` runs, and a wrong value could pass unnoticed.
  const save = () => {
    // Unfolds the fields for the intensity if they are wrong, because only visible fields are validated.
    if (rowFaults.targetRpe(form) ?? rowFaults.targetRir(form)) flushSync(() => setShowsIntensity(true))
    // If a field is wrong, the dialog stays open with the coach's input.
    if (appForm.validate()) close(rowOfForm(row, form))
  }
  // A function that returns an element, not a component: a component defined here would be a new
  // type in each render, and its field would lose the focus at every key. The same field name
  // selects the value, the change and the check, so it has to exist in both the form and
  // `rowFaults`.
  const number = (field: keyof typeof rowFaults, label: TextKey, help?: TextKey) => (
    <NumberField
      key={field}
      isWhole={field === 'targetRepMin' || field === 'targetRepMax'}
      label={translate.get(label)}
      helperText={help && translate.get(help)}
      value={form[field]}
      onChanged={(text) => change({ [field]: text })}
      validate={() => rowFaults[field](form)}
    />
  )
  // These two types decide which number fields appear. Hiding a field does not clear it: a range
  // of 8 to 12 is still there after a change to 'time' and back, but not after 'amrap', which
  // empties it. From 'reps' to 'time', a value of 10 stays in the field and only the label
  // changes.
  const { targetType, loadType } = form
  // Submitting the form and pressing the save button both run `save`, so neither way skips the
  // unfolding or the validation.
  return (
    <AppForm form={appForm} onSubmitted={save}>
      <DialogTitle>{translate.get('workout.program.edit_set')}</DialogTitle>
      <DialogContent>
        <Stack spacing="16px" sx={{ paddingTop: '8px' }}>
          <AppDropdownField
            label={translate.get('workout.set.target_type')}
            hint={translate.get('workout.set.choose_target_type')}
            leadingIcon={TrackChangesRounded}
            value={targetType}
            items={targetTypes.map((value) => ({
              value: String(value),
              label: translate.get(targetLabels[value]),
            }))}
            onChanged={(type) =>
              change({
                targetType: type,
                ...(type === 'amrap' && { targetValue: '', targetRepMin: '', targetRepMax: '' }),
              })
            }
          />
          {targetType === 'repRange' && number('targetRepMin', 'workout.set.minimum_reps')}
          {targetType === 'repRange' && number('targetRepMax', 'workout.set.maximum_reps')}
          {targetType !== 'repRange' &&
            targetType !== 'amrap' &&
            number('targetValue', valueLabels[targetType] ?? 'workout.set.target_value')}
          <AppDropdownField
            label={translate.get('workout.set.load_type')}
            hint={translate.get('workout.set.choose_load_type')}
            leadingIcon={FitnessCenterRounded}
            value={loadType}
            items={loadTypes.map((value) => ({
              value: String(value),
              label: translate.get(`workout.load.${value}`),
            }))}
            onChanged={(type) => change({ loadType: type })}
          />
          {loadType !== 'none' &&
            loadType !== 'bodyweight' &&
            number(
              'loadValue',
              isPercentage(loadType) ? 'workout.builder.load_fraction' : 'workout.builder.load_value',
            )}
          <div>
            <Button
              fullWidth
              aria-expanded={showsIntensity}
              endIcon={<ExpandMoreRounded sx={{ rotate: showsIntensity ? '180deg' : 'none' }} />}
              onClick={() => setShowsIntensity(!showsIntensity)}
              sx={{ justifyContent: 'space-between' }}
            >
              {translate.get('workout.set.advanced_intensity')}
            </Button>
            {showsIntensity && (
              <Stack spacing="16px" sx={{ paddingTop: '12px' }}>
                {number('targetRpe', 'workout.set.target_rpe', 'workout.set.rpe_example')}
                {number('targetRir', 'workout.set.target_rir', 'workout.set.rir_example')}
              </Stack>
            )}
          </div>
          <DurationField
            label="workout.builder.rest_seconds"
            seconds={form.restSeconds}
            onChanged={(restSeconds) => change({ restSeconds })}
          />
          <AppTextField
            label={translate.get('workout.set.notes')}
            hint={translate.get('workout.set.notes_hint')}
            multiline
            maxRows={3}
            maxLength={700}
            value={form.notes}
            onChanged={(notes) => change({ notes })}
          />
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
