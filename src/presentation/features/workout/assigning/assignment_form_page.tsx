/*
 * Loads a program with its pricing and lets a coach assign it, either to an athlete for an amount
 * or to themselves. The cubit holds the entered values, and this page validates them, shows the
 * period and runs the submission. A submission goes from validation through composing and, for an
 * athlete, a confirmation to sending, then opens the new assignment and closes with `true`. The
 * schedule is loaded separately from the program: it is `'loading'`, `'failed'` or an object, and
 * the form can be submitted only with the object.
 */
import CheckRounded from '@mui/icons-material/CheckRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import { Box, Button, Stack, Typography } from '@mui/material'
import { useEffect, useMemo } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { parseGroupedWholeAmount } from '@/core/formats/numeric_input'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { commissionOf, isPermittedAmount } from '@/domain/workout/assignments/new_assignment'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { deviceTime } from '@/platform/calendar/device_time'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useClose, useNavigator, useStayWhile } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppFormField } from '@/presentation/shared/forms/app_form_field'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { WholeAmountFormatter } from '@/presentation/shared/forms/whole_amount_formatter'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { AthleteField } from '../athletes/athlete_field'
import { Banner } from '../shared/banner'
import { PersonRow } from '../shared/person_row'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import { confirmAssignment } from './confirm_assignment'
import { DateField } from './date_field'
import { type NewAssignmentCubit, type NewAssignmentState, startOfDay } from './new_assignment_cubit'

interface AssignmentFormPageProps {
  categoryId: string
  /** The coach assigns the program to themselves. */
  isForSelf: boolean
  createCubit: () => NewAssignmentCubit
  /** Lets the coach choose an athlete, and returns the id. Missing if the athlete is known already. */
  pickAthlete?: () => Promise<string | undefined>
  /** Opens the new assignment. Resolves when the coach comes back from it. */
  showAssigned: (assignmentId: string) => Promise<unknown>
  onOpenOrders: () => void
  /** Opens the unsaved changes of the program. Resolves when the coach comes back from the editor. */
  openDraft: () => Promise<unknown>
}

/** In digits: enough for any price. */
const longestAmount = 13

/** The form with which a coach assigns a program to an athlete. */
export function AssignmentFormPage({
  categoryId,
  isForSelf,
  createCubit,
  pickAthlete,
  showAssigned,
  onOpenOrders,
  openDraft,
}: AssignmentFormPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose<boolean>()
  const form = useAppForm()
  const hasStayed = useHasStayed()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const { program, pricing, failure, schedule, startDate, endDate, athleteId, isSending } = state
  useNotices(cubit)
  useStayWhile(isSending)
  // `void` discards the promise, because an effect may return nothing but a cleanup function. With
  // the cubit as the only dependency, a new render does not load again and overwrite what was
  // entered.
  useEffect(() => void cubit.load(), [cubit])
  // The formatter is bound to a language, so it is made anew when the language changes and is
  // otherwise the same object in each render.
  const formatter = useMemo(
    () => new WholeAmountFormatter(translate.language, longestAmount),
    [translate.language],
  )

  // The order matters: nothing is composed from invalid fields, and nothing is sent before the
  // coach has agreed. Each early return leaves the page open with its values. The assignment is
  // composed once, before the confirmation, so exactly what was confirmed is sent.
  const submit = async () => {
    if (!form.validate()) return
    const assignment = cubit.compose()
    if (!assignment) return
    // These values come from the composed assignment and hide the `startDate` of the state, so the
    // confirmation describes what will be sent.
    const { startDate, amount } = assignment
    const period = `${toCalendarDate(startDate, translate.language)} — ${describeEnd(translate, state)}`
    // Without pricing the rate counts as 0 percent.
    const commission = commissionOf(amount, pricing?.commissionRatePercent ?? 0)
    // An assignment to oneself skips the confirmation, and `&&` keeps the dialog from opening at
    // all in that case.
    if (!isForSelf && !(await confirmAssignment(navigator, { assignment, period, commission }))) return
    const id = await cubit.send(assignment)
    // Without an id there is no assignment to open, so the form stays for another attempt.
    // `hasStayed` is asked after the wait, not before it, since the coach may have moved on while
    // the assignment was being sent.
    if (!id || !hasStayed()) return
    // Resolves on the return from the assignment, so this page stays beneath it until then and the
    // coach does not land on the form again.
    await showAssigned(id)
    close(true)
  }

  // Returns null for a valid amount. Without pricing there are no bounds to check against, so any
  // text passes. A text that is not a whole amount parses to null and gets the same message as one
  // out of bounds. The comparison is with null and not by truthiness, so 0 is also left to
  // `isPermittedAmount`.
  const validateAmount = (text: string) => {
    const amount = parseGroupedWholeAmount(text)
    if (!pricing || (amount !== null && isPermittedAmount(amount, pricing))) return null
    const { minimumPaidAmount: min, maximumAmount: max } = pricing
    return translate.get('workout.assign.amount_invalid', { min, max })
  }
  // Compares with the start of today and not with the present moment. At 15:00, today's date at
  // midnight is already past, yet it must remain a valid start. A missing date passes.
  const validateStart = (date: Date | null): TextKey | null =>
    date && date < startOfDay(deviceTime()) ? 'workout.assign.start_date_invalid' : null
  // Used for flexible programs, whose end the coach chooses. The end may equal the start, which
  // gives a period of one day. The check uses the current `startDate`, so an end that was valid
  // can become invalid when the start is moved past it.
  const validateEnd = (date: Date | null): TextKey | null => {
    if (!date) return 'workout.assign.end_date_required'
    return date < startDate ? 'workout.assign.date_invalid' : null
  }
  // Months count from 0, so 11 is December: in 2025 the last date is 31 December 2035.
  const lastDate = new Date(deviceTime().getFullYear() + 10, 11, 31)

  // Called as a function and not rendered as a component. It is created anew in each render, so
  // React would take it for a different component each time and remount the fields, which would
  // lose their focus. A failure is checked first, so it is shown even if a program is present.
  const content = () => {
    if (failure) return <AppRetryFeedback message={translate.explain(failure)} onRetry={cubit.load} />
    if (!program) return <WorkoutPageSkeleton cards={4} />
    // The end of the period has two forms: a flexible program gets a field for it, any other shows
    // the text from `describeEnd`. `schedule` is tested with `typeof` before its target is read,
    // because it can also be one of the two strings. If only the schedule failed, the form stays
    // and offers a retry for that part alone.
    return (
      <AppForm form={form}>
        {state.hasDraft && (
          <Box sx={{ paddingTop: '12px' }}>
            <Banner isUrgent text={translate.get('workout.assign.unsaved_draft')}>
              <Button
                variant="outlined"
                disabled={isSending}
                onClick={async () => {
                  await openDraft()
                  // The program may have been changed in the editor, so it is loaded again after
                  // the return, not before.
                  await cubit.load()
                }}
              >
                {translate.get('workout.editor.open_draft')}
              </Button>
            </Banner>
          </Box>
        )}
        <Stack spacing="16px" sx={{ maxWidth: 680, marginInline: 'auto', padding: '16px' }}>
          <AppFormCard>
            <Stack spacing="16px">
              <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
                <FitnessCenterRounded color="primary" />
                <WrittenText variant="titleMedium" component="h2" sx={{ flex: 1, fontWeight: 700 }}>
                  {program.name}
                </WrittenText>
              </Box>
              {!isForSelf && (
                <>
                  <AppFormField
                    value={athleteId}
                    validate={(id) => (id ? null : 'workout.assign.athlete_required')}
                  >
                    {pickAthlete || !athleteId ? (
                      <AthleteField
                        athleteId={athleteId}
                        enabled={!isSending}
                        onPick={async () => {
                          // The result is `undefined` both if there is no picker and if nothing
                          // was picked. Either way the present athlete is kept.
                          const picked = await pickAthlete?.()
                          if (picked) cubit.chooseAthlete(picked)
                        }}
                      />
                    ) : (
                      <PersonRow userId={athleteId} showWorkspace />
                    )}
                  </AppFormField>
                  <AppTextField
                    label={translate.get('workout.assign.amount')}
                    helperText={translate.get('workout.assign.amount_hint')}
                    inputMode="numeric"
                    enabled={!isSending}
                    formatter={formatter}
                    value={state.amount}
                    onChanged={cubit.writeAmount}
                    validate={validateAmount}
                  />
                </>
              )}
            </Stack>
          </AppFormCard>
          <AppFormCard>
            <Stack spacing="12px">
              <Box>
                <Typography variant="titleMedium" component="h2" sx={{ fontWeight: 700 }}>
                  {translate.get('workout.assign.period')}
                </Typography>
                <Typography variant="bodySmall">
                  {translate.get('workout.execution.calendar_hint')}
                </Typography>
              </Box>
              {typeof schedule === 'object' && schedule.targetSessions !== null && (
                <Typography>
                  {translate.get('workout.execution.target_count', { count: schedule.targetSessions })}
                </Typography>
              )}
              <DateField
                label="workout.assign.start_date"
                value={startDate}
                validate={validateStart}
                initial={startDate}
                lastDate={lastDate}
                enabled={!isSending}
                onChanged={cubit.chooseStart}
              />
              {program.scheduleType === 'Flexible' ? (
                <DateField
                  label="workout.assign.required_end_date"
                  value={endDate}
                  validate={validateEnd}
                  initial={startDate}
                  lastDate={lastDate}
                  enabled={!isSending}
                  onChanged={cubit.chooseEnd}
                />
              ) : (
                <End program={program} text={describeEnd(translate, state)} />
              )}
              {schedule === 'failed' && (
                <RetryButton startIcon={<RefreshRounded />} onRetry={cubit.loadSchedule} />
              )}
            </Stack>
          </AppFormCard>
          {state.mayBeThere && !isForSelf && (
            <Button disabled={isSending} onClick={onOpenOrders}>
              {translate.get('workout.assign.orders')}
            </Button>
          )}
        </Stack>
      </AppForm>
    )
  }
  // `submit` is passed on only once the program and its schedule are there and nothing has failed.
  // Therefore the period in the confirmation cannot contain the texts for a schedule that is
  // loading or has failed.
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold
        title={translate.get(isForSelf ? 'workout.personal.activate' : 'workout.assign.title')}
        bottom={
          <FormActionBar
            width={680}
            primaryLabel={translate.get(primaryLabel(state, isForSelf))}
            primaryIcon={CheckRounded}
            busy={isSending}
            onPrimary={program && !failure && typeof schedule === 'object' ? submit : undefined}
            onSecondary={() => navigator.back()}
          />
        }
      >
        {content()}
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

/**
 * Sending comes first, as it outweighs the other states. A schedule can still be marked as loading
 * when the load has failed, and the label must not promise progress then, hence the check of
 * `failure`.
 */
function primaryLabel({ isSending, schedule, failure }: NewAssignmentState, isForSelf: boolean): TextKey {
  if (isSending) return 'label.saving'
  if (schedule === 'loading' && !failure) return 'workout.assignment.preparing'
  return isForSelf ? 'workout.personal.activate' : 'workout.assign.review'
}

/** Returns a text that says when the program ends, or why there is no date. */
function describeEnd(translate: Translate, state: NewAssignmentState): string {
  // The two string states are handled first, which leaves `schedule` as an object for the lines
  // below.
  const { program, schedule, endDate } = state
  if (schedule === 'loading') return translate.get('workout.assignment.preparing')
  if (schedule === 'failed') return translate.get('workout.assignment.load_failed')
  const isFlexible = program?.scheduleType === 'Flexible'
  // For a flexible program the coach's date counts and the suggested one is ignored. If there is
  // no date, a rotating program gets a hint about its rotation, and the others, including a
  // flexible one without a chosen end, get the text for no end date.
  const date = isFlexible ? endDate : schedule.suggestedEndDate
  if (date) return toCalendarDate(date, translate.language)
  return translate.get(
    program?.scheduleType === 'Rotating' ? 'workout.execution.rotation_hint' : 'workout.assign.no_end_date',
  )
}

/** The end of a program whose schedule determines it, so that the coach need not choose it. */
function End({ program: { scheduleType }, text }: { program: WorkoutProgram; text: string }) {
  // The text arrives finished, so a loading or failed schedule is reported in the same place as
  // the date. The hint about a computed end is tied to the weekly and interval types alone,
  // whatever the text says.
  const translate = useTranslate()
  const isRotating = scheduleType === 'Rotating'
  return (
    <Box>
      <Typography variant="labelMedium">
        {translate.get(isRotating ? 'workout.assign.duration' : 'workout.execution.suggested_end')}
      </Typography>
      <Typography variant="titleSmall" component="p">
        {text}
      </Typography>
      {(scheduleType === 'Weekly' || scheduleType === 'Interval') && (
        <Typography variant="bodySmall">{translate.get('workout.assign.computed_end_hint')}</Typography>
      )}
    </Box>
  )
}
