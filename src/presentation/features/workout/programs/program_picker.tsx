import VisibilityOutlined from '@mui/icons-material/VisibilityOutlined'
import { IconButton } from '@mui/material'
import { useCallback } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useOwned } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { type ProgramWork, previewProgram } from './program_actions'
import { type ProgramLibrary, rememberLibrary } from './program_library'
import { ProgramList } from './program_list'

export interface ProgramPickerProps {
  /** Creates the list of programs that can be assigned to athletes. */
  createLibrary: () => ProgramLibrary
  programs: ProgramWork['programs']
  onPicked: (program: WorkoutProgram) => void
}

/** A page on which a coach chooses the program that an athlete gets. */
export function ProgramPicker({ createLibrary, programs, onPicked }: ProgramPickerProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const library = useOwned(createLibrary)
  const preview = useCallback(
    (program: WorkoutProgram) => {
      const open = async () => {
        const hasStayed = rememberLibrary(navigator, library)
        const failure = await previewProgram({ navigator, programs }, program, hasStayed)
        if (failure) SnackBarHelper.show(translate.explain(failure), { type: 'error' })
      }
      return (
        <IconButton aria-label={translate.get('workout.preview.action')} onClick={open}>
          <VisibilityOutlined />
        </IconButton>
      )
    },
    [translate, navigator, programs, library],
  )
  return (
    <AppScaffold title={translate.get('workout.management.programs')} fixed>
      <ProgramList
        library={library}
        emptyTitle="workout.mentor.no_assignable_programs"
        onOpen={onPicked}
        trailing={preview}
      />
    </AppScaffold>
  )
}
