import AddRounded from '@mui/icons-material/AddRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { IconButton } from '@mui/material'
import { type MouseEvent, useCallback, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { canAssignToSelf } from '@/domain/workout/assignments/new_assignment'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { ProgramSamplesPage } from '../samples/program_samples_page'
import { type ProgramAction, type ProgramWork, previewProgram, programMenu } from './program_actions'
import type { ProgramLibrary } from './program_library'
import { ProgramList } from './program_list'

interface ProgramsPageProps {
  accountId: string
  categoryId: string
  /** Only those that athletes can be given. */
  isAssignable: boolean
  createLibrary: () => ProgramLibrary
  work: ProgramWork
  onCreate: () => void
}

/** A coach's library of programs, and what can be done with them. */
export function ProgramsPage({
  accountId,
  categoryId,
  isAssignable,
  createLibrary,
  work,
  onCreate,
}: ProgramsPageProps) {
  const translate = useTranslate()
  const library = useOwned(createLibrary)
  const { name, isArchived } = useCubitState(library, ({ query }) => query)
  const canAssign = canAssignToSelf(useWorkspaces(accountId).workspaces, categoryId)
  const [isBusy, setBusy] = useState(false)

  const run = useCallback(
    async (act: ProgramAction, program: WorkoutProgram) => {
      setBusy(true)
      const failure = await act(work, program)
      setBusy(false)
      if (failure) SnackBarHelper.show(translate.explain(failure), { type: 'error' })
    },
    [translate, work],
  )
  const preview = useCallback((program: WorkoutProgram) => run(previewProgram, program), [run])
  const menuButton = useCallback(
    (program: WorkoutProgram) => {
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
        <IconButton aria-label={translate.get('workout.builder.actions')} onClick={open}>
          <MoreVertRounded />
        </IconButton>
      )
    },
    [translate, library, work, run, canAssign],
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
        enabled={!isBusy}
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
        emptyTitle={isArchived ? 'workout.program.no_archived' : 'workout.management.no_programs'}
        onOpen={preview}
        trailing={menuButton}
      />
    </AppScaffold>
  )
}
