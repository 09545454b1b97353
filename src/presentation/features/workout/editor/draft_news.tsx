import { Button } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { isExceeded, type LimitUse, programLimits } from '@/domain/workout/programs/program_limits'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { Banner } from '../shared/banner'
import { ProgramPreviewPage } from '../shared/program_preview_page'
import type { DraftNews, ProgramEditorCubit } from './program_editor_cubit'

interface DraftNewsBannerProps {
  news: DraftNews
  cubit: Pick<ProgramEditorCubit, 'startOver' | 'dismissNews' | 'preferDraft' | 'preferSaved' | 'makeNew'>
}

/** Tells the coach what has happened to the draft or its program, with buttons to decide what to do. */
export function DraftNewsBanner({ news, cubit }: DraftNewsBannerProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const aimed = useAimedAt(news.kind)
  /** Asks before the draft is discarded, so that no single tap can lose it. */
  const discarding = (act: () => Promise<void>, confirm: TextKey) => async () => {
    const isSure = await ConfirmationDialog.show(navigator, {
      title: 'workout.editor.discard_title',
      message: 'workout.editor.start_over_message',
      confirm,
      isDestructive: true,
    })
    if (isSure) await act()
  }
  const show = (program: WorkoutProgram) => navigator.push(() => <ProgramPreviewPage program={program} />)
  switch (news.kind) {
    case 'restored':
      return (
        <Banner text={translate.get('workout.editor.restored')} onClose={cubit.dismissNews}>
          <Button onClick={discarding(cubit.startOver, 'workout.editor.start_over')}>
            {translate.get('workout.editor.start_over')}
          </Button>
        </Banner>
      )
    case 'changed':
      return (
        <Banner isUrgent text={translate.get('workout.editor.changed_elsewhere')}>
          <Button onClick={() => show(news.saved)}>{translate.get('workout.editor.see_other')}</Button>
          <Button variant="outlined" onClick={discarding(cubit.preferSaved, 'label.delete')}>
            {translate.get('workout.editor.keep_other')}
          </Button>
          <Button ref={aimed} variant="outlined" onClick={cubit.preferDraft}>
            {translate.get('workout.editor.keep_mine')}
          </Button>
        </Banner>
      )
    case 'closed':
      return (
        <Banner isUrgent text={translate.get(news.reason)}>
          <Button ref={aimed} variant="outlined" onClick={cubit.makeNew}>
            {translate.get('workout.editor.save_as_new')}
          </Button>
        </Banner>
      )
    case 'movementGone': {
      const { name, set } = news
      const text = translate.get('workout.editor.movement_gone', { name, set })
      return <Banner isUrgent text={text} onClose={cubit.dismissNews} />
    }
  }
}

/** Warns the coach that the program is close to a limit, or above it. */
export function LimitBanner({ use }: { use: LimitUse }) {
  const translate = useTranslate()
  const { limit, used } = use
  const most = programLimits[limit]
  const text = {
    parts: () => translate.get('workout.editor.limit_parts', { used, most }),
    stagesInSession: () => translate.get('workout.editor.limit_stages', { used, most }),
    bytes: () =>
      translate.get('workout.editor.limit_bytes', { used: inKilobytes(used), most: inKilobytes(most) }),
  }[limit]()
  return <Banner isUrgent={isExceeded(use)} text={text} />
}

const inKilobytes = (bytes: number) => Math.ceil(bytes / 1024)
