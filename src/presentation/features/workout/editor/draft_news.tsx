import CloseRounded from '@mui/icons-material/CloseRounded'
import { Box, Button, IconButton, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { isExceeded, type LimitUse, programLimits } from '@/domain/workout/programs/program_limits'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { ProgramPreviewPage } from '../shared/program_preview_page'
import type { DraftNews, ProgramEditorCubit } from './program_editor_cubit'

interface DraftNewsBannerProps {
  news: DraftNews
  cubit: Pick<ProgramEditorCubit, 'startOver' | 'dismissNews' | 'preferDraft' | 'preferSaved' | 'makeNew'>
}

/** What has become of the draft or its program, with the choices that there are. */
export function DraftNewsBanner({ news, cubit }: DraftNewsBannerProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const startOver = async () => {
    const isSure = await ConfirmationDialog.show(navigator, {
      title: 'workout.editor.start_over',
      message: 'workout.editor.start_over_message',
      confirm: 'workout.editor.start_over',
      isDestructive: true,
    })
    if (isSure) await cubit.startOver()
  }
  const show = (program: WorkoutProgram) => navigator.push(() => <ProgramPreviewPage program={program} />)
  switch (news.kind) {
    case 'restored':
      return (
        <Banner text={translate.get('workout.editor.restored')} onClose={cubit.dismissNews}>
          <Button onClick={startOver}>{translate.get('workout.editor.start_over')}</Button>
        </Banner>
      )
    case 'changed':
      return (
        <Banner isUrgent text={translate.get('workout.editor.changed_elsewhere')}>
          <Button onClick={() => show(news.saved)}>{translate.get('workout.editor.see_other')}</Button>
          <Button variant="outlined" onClick={cubit.preferSaved}>
            {translate.get('workout.editor.keep_other')}
          </Button>
          <Button variant="outlined" onClick={cubit.preferDraft}>
            {translate.get('workout.editor.keep_mine')}
          </Button>
        </Banner>
      )
    case 'closed':
      return (
        <Banner isUrgent text={translate.get(news.reason)}>
          <Button variant="outlined" onClick={cubit.makeNew}>
            {translate.get('workout.editor.save_as_new')}
          </Button>
        </Banner>
      )
  }
}

/** Says how much of a limit is used up, while it can still be minded. */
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

interface BannerProps {
  isUrgent?: boolean
  text: string
  onClose?: () => void
  children?: ReactNode
}

function Banner({ isUrgent = false, text, onClose, children }: BannerProps) {
  const translate = useTranslate()
  return (
    <Box
      role={isUrgent ? 'alert' : 'status'}
      sx={({ roles }) => ({
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'end',
        gap: '4px 8px',
        marginBlock: '4px',
        marginInline: 'max(16px, calc(50% - 434px))',
        padding: '8px 12px',
        borderRadius: '16px',
        color: isUrgent ? roles.onErrorContainer : roles.onSecondaryContainer,
        backgroundColor: isUrgent ? roles.errorContainer : roles.secondaryContainer,
      })}
    >
      <Typography variant="bodyMedium" sx={{ flex: '1 1 180px', color: 'inherit' }}>
        {text}
      </Typography>
      {children}
      {onClose && (
        <IconButton size="small" aria-label={translate.get('label.close')} onClick={onClose}>
          <CloseRounded sx={{ fontSize: 20 }} />
        </IconButton>
      )}
    </Box>
  )
}
