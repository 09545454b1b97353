import AddRounded from '@mui/icons-material/AddRounded'
import EditNoteOutlined from '@mui/icons-material/EditNoteOutlined'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { IconButton, Stack } from '@mui/material'
import { type MouseEvent, useCallback, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { canAssignToSelf } from '@/domain/workout/assignments/new_assignment'
import type { DraftSubject } from '@/domain/workout/programs/program_draft_repository'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { SettingsMenuTile } from '@/presentation/shared/layout/settings_menu_tile'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { ProgramSamplesPage } from '../samples/program_samples_page'
import type { KeptDraftsCubit } from './kept_drafts_cubit'
import { type ProgramAction, type ProgramWork, previewProgram, programMenu } from './program_actions'
import { type ProgramLibrary, rememberLibrary } from './program_library'
import { ProgramList } from './program_list'

interface ProgramsPageProps {
  accountId: string
  categoryId: string
  /** Leaves out saved programs that cannot be assigned to athletes. */
  isAssignable: boolean
  createLibrary: () => ProgramLibrary
  /** Creates the list of drafts that are not saved yet. */
  createDrafts: () => KeptDraftsCubit
  work: ProgramWork
  onCreate: () => void
  onOpenDraft: (draft: DraftSubject) => void
}

/** A coach's library of programs, and what can be done with them. */
export function ProgramsPage({
  accountId,
  categoryId,
  isAssignable,
  createLibrary,
  createDrafts,
  work,
  onCreate,
  onOpenDraft,
}: ProgramsPageProps) {
  const translate = useTranslate()
  const library = useOwned(createLibrary)
  const { name, isArchived } = useCubitState(library, ({ query }) => query)
  const canAssign = canAssignToSelf(useWorkspaces(accountId).workspaces, categoryId)
  const drafts = useOwned(createDrafts)
  const kept = useCubitState(drafts)
  const [busyIds, setBusyIds] = useState<readonly string[]>([])
  useLoadInFront(drafts.load)

  const run = useCallback(
    async (act: ProgramAction, program: WorkoutProgram) => {
      setBusyIds((ids) => [...ids, program.id])
      const failure = await act(work, program, rememberLibrary(work.navigator, library))
      setBusyIds((ids) => ids.filter((id) => id !== program.id))
      if (failure) SnackBarHelper.show(translate.explain(failure), { type: 'error' })
    },
    [translate, work, library],
  )
  const preview = useCallback((program: WorkoutProgram) => run(previewProgram, program), [run])
  const menuButton = useCallback(
    (program: WorkoutProgram) => {
      const isBusy = busyIds.includes(program.id)
      const open = async ({ currentTarget: anchor }: MouseEvent) => {
        const act = await showPopupMenu(work.navigator, {
          anchor,
          label: program.name,
          items: programMenu(translate, program, { canAssignToSelf: canAssign }),
        })
        if (!act) return
        await run(act, program)
        void library.load()
      }
      return (
        <IconButton aria-label={translate.get('workout.builder.actions')} disabled={isBusy} onClick={open}>
          <BusyIcon icon={MoreVertRounded} isBusy={isBusy} size={24} />
        </IconButton>
      )
    },
    [translate, library, work, run, canAssign, busyIds],
  )
  return (
    <AppScaffold
      title={translate.get('workout.management.programs')}
      fixed
      actions={
        <IconButton
          aria-label={translate.get('workout.samples.title')}
          onClick={() => work.navigator.push(() => <ProgramSamplesPage />)}
        >
          <InfoOutlined />
        </IconButton>
      }
      bottom={
        <FormActionBar
          primaryLabel={translate.get('workout.management.new_program')}
          primaryIcon={AddRounded}
          onPrimary={onCreate}
          showSecondary={false}
        />
      }
    >
      <ProgramList
        library={library}
        busyIds={busyIds}
        top={
          !isAssignable && (
            <AppSegmentedSwitch
              values={[false, true]}
              selected={isArchived}
              labelOf={(value) =>
                translate.get(value ? 'workout.program.archived' : 'workout.program.current')
              }
              onChanged={(value) => value !== isArchived && void library.ask({ name, isArchived: value })}
            />
          )
        }
        header={
          kept.length > 0 &&
          !isArchived && (
            <Stack spacing="8px">
              {kept.map(({ subject, name }) => (
                <SettingsMenuTile
                  key={subject.programId ?? subject.categoryId}
                  icon={EditNoteOutlined}
                  title={name.trim() || translate.get('workout.management.new_program')}
                  subtitle={translate.get('workout.program.unsaved')}
                  onTap={() => onOpenDraft(subject)}
                />
              ))}
            </Stack>
          )
        }
        emptyTitle={isArchived ? 'workout.program.no_archived' : 'workout.management.no_programs'}
        onOpen={preview}
        trailing={menuButton}
      />
    </AppScaffold>
  )
}
