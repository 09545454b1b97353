/*
 * Shows a program draft in three steps and connects the views with the cubit that holds it. The
 * page has no copy of the draft: edits go to the cubit and come back as new state, from which the
 * header, the banners, the content and the bottom bar are drawn. Saving, leaving and asking the AI
 * assistant are asynchronous, and wait for the cubit before they close the page or replace the
 * draft. A step forward has to pass the visible form here and then the check of the cubit.
 */
import AccountTreeOutlined from '@mui/icons-material/AccountTreeOutlined'
import AutoAwesomeOutlined from '@mui/icons-material/AutoAwesomeOutlined'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import SaveRounded from '@mui/icons-material/SaveRounded'
import { Box, IconButton, Stack } from '@mui/material'
import { useCallback, useEffect, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAiDraft } from '@/domain/workout/ai/workout_ai_contract'
import type { WorkoutAiWork } from '@/domain/workout/ai/workout_ai_work'
import { contentOf, type ProgramDraft } from '@/domain/workout/programs/program_draft'
import { type EditorStep, editorSteps } from '@/domain/workout/programs/program_draft_repository'
import type { ProgramSchedule } from '@/domain/workout/programs/program_schedule'
import { contentToSave } from '@/domain/workout/programs/workout_program'
import { useBackRefusal, useClose, useNavigator, useStayWhile } from '@/platform/navigation/navigator_view'
import { useMode } from '@/platform/navigation/use_mode'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { UnsavedChangesDialog } from '@/presentation/shared/dialogs/unsaved_changes_dialog'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { WorkoutAiCubit } from '../ai/workout_ai_cubit'
import { WorkoutAiPanel } from '../ai/workout_ai_panel'
import type { MovementLibraryCubit } from '../movements/movement_library_cubit'
import { pickMovement, pickMovements } from '../movements/movement_picker'
import { ProgramPreview } from '../shared/program_preview'
import { ProgramPreviewPage } from '../shared/program_preview_page'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import { DetailsForm } from './details_form'
import { DraftNewsBanner, LimitBanner } from './draft_news'
import type { ProgramEditorCubit } from './program_editor_cubit'
import { StepHeader } from './step_header'
import { StepTitle } from './step_title'
import { StructureEditor } from './structure_editor'

interface ProgramEditorPageProps {
  /**
   * Chooses the title, and offers the AI assistant in the details step. The label of the save
   * button follows `draft.program` instead, so it says "create" once `makeNew` has detached an
   * existing program.
   */
  isNew: boolean
  createCubit: () => ProgramEditorCubit
  createLibrary: () => MovementLibraryCubit
  /**
   * Takes a schedule that has passed `settleSchedule`, and the request to the assistant as the
   * coach last left it.
   */
  createAiCubit: (schedule: ProgramSchedule, work: WorkoutAiWork) => WorkoutAiCubit
}

/** The page on which a coach writes a program, in three steps. Closes with the id of the saved program. */
export function ProgramEditorPage({
  isNew,
  createCubit,
  createLibrary,
  createAiCubit,
}: ProgramEditorPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose<string>()
  const form = useAppForm()
  const cubit = useOwned(createCubit)
  const library = useOwned(createLibrary)
  const { draft, failure, step, open, isDirty, progress, news, tightLimit } = useCubitState(cubit)
  useNotices(cubit)
  // The arrow discards the promise, because an effect may only return a cleanup function. A failed
  // load arrives through `failure`.
  useEffect(() => void cubit.load(), [cubit])

  // Also true for 'saved', so the page stays locked between a successful save and its closing,
  // while the cubit still deletes the stored draft.
  const isBusy = progress !== 'writing'
  const isInside = step === 'sessions' && open.length > 0
  // Without an id the page stays open: the cubit has announced the reason or put it into `news`.
  const save = async () => {
    const id = await cubit.save()
    if (id) close(id)
  }
  // Without an answer from the dialog, no branch applies and the editor stays open.
  const askToLeave = async () => {
    const action = await UnsavedChangesDialog.show(navigator, {
      continueEditing: step !== 'review',
      canKeep: true,
    })
    // Returns early because `save` closes the page itself, with the id, and must leave it open if
    // saving fails.
    if (action === 'save') return save()
    // Has to finish before closing: it clears `isDirty`, so the last `keep` in the cubit's `close`
    // does not store the discarded draft again.
    if (action === 'discard') await cubit.discard()
    // The draft is stored before this page closes, because the page below lists all stored drafts.
    if (action === 'keep' && !(await cubit.keepForLater())) return
    if (action) close()
  }
  // Asks only if there is something to lose. While saving, this is off and the next hook applies
  // instead.
  useBackRefusal(isDirty && !isBusy, askToLeave)
  useStayWhile(isBusy)
  // With a part open, one step up drops the last id: a session and a section become just the
  // session.
  useMode(isInside, cubit.goUp)
  // Going back needs no valid fields. Going forward from the details validates the form first,
  // which marks the wrong fields; the other steps do not show this form, so there the cubit alone
  // checks the draft.
  const goTo = (target: EditorStep) => {
    const isBack = editorSteps.indexOf(target) < editorSteps.indexOf(step)
    if (isBack || step !== 'details' || form.validate()) cubit.goTo(target)
  }
  // Undefined in the last step, which is how the bar knows that its primary button has to save.
  // Likewise, `previous` is undefined in the first step, where the index becomes -1.
  const next = editorSteps[editorSteps.indexOf(step) + 1]
  const previous = editorSteps[editorSteps.indexOf(step) - 1]
  const pick = useCallback(() => pickMovement(navigator, library), [navigator, library])
  // The schedule is settled before the panel opens, since the assistant needs it. If it is null,
  // the coach has already been sent to the details.
  const haveWritten = async () => {
    const schedule = cubit.settleSchedule()
    if (!schedule) return
    // The panel reports its work to the cubit while it is open, so a request that was not finished
    // is there again the next time.
    const written = await navigator.push<WorkoutAiDraft>(() => (
      <WorkoutAiPanel
        createCubit={() => createAiCubit(schedule, cubit.state.aiWork)}
        pickMovements={(chosen) => pickMovements(navigator, library, chosen)}
        onWork={cubit.keepAiWork}
      />
    ))
    if (!written) return
    // Read again from the cubit, because the `draft` of this render may be outdated after the
    // panel was open.
    const { draft } = cubit.state
    // Spaces do not count as text: a name of two blanks, no description and no sessions are empty.
    // One session is enough to require the confirmation. The schedule is not considered.
    const isEmpty = !draft?.name.trim() && !draft?.description.trim() && !draft?.sessions.length
    const mayReplace =
      isEmpty ||
      (await ConfirmationDialog.show(navigator, {
        title: 'workout.ai.replace_title',
        message: 'workout.ai.replace_body',
        confirm: 'workout.ai.replace',
      }))
    if (mayReplace) cubit.takeOver(written)
  }
  // The preview shows the draft as it was when the button was pressed. Its edit action only
  // returns to this page, in the step that was open.
  const preview = () =>
    draft && navigator.push(() => <PreviewedDraft draft={draft} onEditProgram={() => navigator.back()} />)

  // A draft takes precedence over a failure, so a restored draft can be edited without a network.
  // A retry clears the failure first, which brings the skeleton back.
  const content = () => {
    if (!draft) {
      if (!failure) return <WorkoutPageSkeleton cards={3} />
      return (
        <AppRetryFeedback
          icon={CloudOffRounded}
          title={translate.get('workout.program.editor_data_failed')}
          message={translate.explain(failure)}
          onRetry={cubit.load}
        />
      )
    }
    switch (step) {
      case 'details':
        return (
          <Box sx={{ height: '100%', overflow: 'auto' }}>
            <Stack spacing="12px" sx={{ maxWidth: 880, marginInline: 'auto', padding: '16px' }}>
              <StepTitle step={step} />
              <AppForm form={form}>
                <DetailsForm draft={draft} onChanged={cubit.write} />
              </AppForm>
            </Stack>
          </Box>
        )
      case 'sessions':
        return (
          <StructureEditor
            sessions={draft.sessions}
            isWeekly={draft.scheduleType === 'Weekly'}
            open={open}
            onEnter={cubit.enter}
            edit={cubit.edit}
            pickMovement={pick}
          />
        )
      // `enter` switches to the sessions and opens the part without looking for faults, so a
      // faulty part can be reached from here.
      case 'review':
        return (
          <ReviewedDraft draft={draft} onEditProgram={() => cubit.goTo('details')} onEditPart={cubit.enter} />
        )
    }
  }
  // An open part comes first: its only button leads one level up, and steps and saving return at
  // the list of sessions. In the details of a new program, the AI assistant takes the place of the
  // "previous" button.
  const bar = () => {
    if (isInside) {
      return <FormActionBar leadsBack showSecondary={false} primaryLabel={wayOut()} onPrimary={cubit.goUp} />
    }
    if (isNew && step === 'details') {
      return (
        <FormActionBar
          busy={isBusy}
          wideSecondary
          secondaryIcon={AutoAwesomeOutlined}
          secondaryLabel={translate.get('workout.ai.title')}
          onSecondary={haveWritten}
          primaryLabel={translate.get('label.next')}
          step={step}
          onPrimary={() => goTo('sessions')}
        />
      )
    }
    return (
      <FormActionBar
        busy={isBusy}
        primaryIcon={next ? undefined : SaveRounded}
        step={step}
        primaryLabel={translate.get(
          next ? 'label.next' : draft?.program ? 'label.save_changes' : 'workout.program.create',
        )}
        onPrimary={next ? () => goTo(next) : save}
        secondaryLabel={translate.get('label.previous')}
        showSecondary={previous !== undefined}
        onSecondary={() => previous && goTo(previous)}
      />
    )
  }
  // Names the level to which the button returns: with one id open, index 0 gives the sessions;
  // with two, the sections; with three, the groups. Other depths use the general label.
  const wayOut = () =>
    translate.get(
      (
        [
          'workout.builder.return_to_sessions',
          'workout.builder.return_to_sections',
          'workout.builder.return_to_groups',
        ] as const
      )[open.length - 1] ?? 'label.previous',
    )
  return (
    <AppScaffold
      fixed
      title={translate.get(isNew ? 'workout.program.create_title' : 'workout.program.edit_title')}
      actions={
        <IconButton disabled={!draft} aria-label={translate.get('workout.preview.action')} onClick={preview}>
          <AccountTreeOutlined />
        </IconButton>
      }
      bottom={draft && bar()}
    >
      <Box inert={isBusy} sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
        {draft && <StepHeader step={step} onSelected={goTo} />}
        {news && <DraftNewsBanner news={news} cubit={cubit} />}
        {tightLimit && <LimitBanner use={tightLimit} />}
        <Box sx={{ flex: 1, minHeight: 0 }}>{content()}</Box>
      </Box>
    </AppScaffold>
  )
}

/** Returns the program as it will be saved, so that the preview does not show anything that will be left out. */
const useContent = (draft: ProgramDraft) => useMemo(() => contentToSave(contentOf(draft)), [draft])

/**
 * A component of its own, because `useContent` is a hook and cannot be called in the callback that
 * pushes the page.
 */
function PreviewedDraft({ draft, onEditProgram }: { draft: ProgramDraft; onEditProgram: () => void }) {
  return <ProgramPreviewPage program={useContent(draft)} onEditProgram={onEditProgram} />
}

interface ReviewedDraftProps {
  draft: ProgramDraft
  onEditProgram: () => void
  /**
   * Takes the ids as separate arguments, from the outside in, as `enter` does. The path of a
   * section is therefore spread.
   */
  onEditPart: (...ids: readonly string[]) => void
}

function ReviewedDraft({ draft, onEditProgram, onEditPart }: ReviewedDraftProps) {
  return (
    <ProgramPreview
      top={<StepTitle step="review" />}
      program={useContent(draft)}
      onEditProgram={onEditProgram}
      onEditSession={onEditPart}
      onEditSection={(path) => onEditPart(...path)}
    />
  )
}
