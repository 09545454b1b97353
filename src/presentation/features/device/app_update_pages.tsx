import SystemUpdateRounded from '@mui/icons-material/SystemUpdateRounded'
import { Box, Button, DialogActions, DialogContent, DialogTitle, Stack, Typography } from '@mui/material'
import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { releaseNotesIn } from '@/domain/device/app_release'
import { useBackRefusal, useClose } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { type AppUpdateCubit, shownUpdate } from './app_update_cubit'

interface AppUpdateProps {
  cubit: AppUpdateCubit
}

/** Offers to start a newer version now. Users can decline, because a later start brings it anyway. */
export function FlexibleUpdateDialog({ cubit }: AppUpdateProps) {
  const translate = useTranslate()
  const close = useClose()
  const isOver = useCubitState(cubit, (state) => shownUpdate(state) !== 'flexible')
  useEffect(() => {
    if (isOver) close()
  }, [isOver, close])
  return (
    <>
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
        <SystemUpdateRounded color="primary" />
        {translate.get('label.update_available_title')}
      </DialogTitle>
      <DialogContent>
        <UpdateDetails cubit={cubit} />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.update_later')}</Button>
        <UpdateButton cubit={cubit} />
      </DialogActions>
    </>
  )
}

/**
 * Shown if the services no longer support the running version. The newer one is stored already, and starts by itself.
 */
export function ForcedUpdateScreen({ cubit }: AppUpdateProps) {
  const translate = useTranslate()
  useBackRefusal(true, () => {})
  useEffect(() => void cubit.update(), [cubit])
  return (
    <Box
      component="main"
      sx={{
        height: '100%',
        display: 'grid',
        alignItems: 'safe center',
        overflow: 'auto',
        padding: '12px 16px',
      }}
    >
      <Stack
        sx={{ alignItems: 'center', textAlign: 'center', maxWidth: 420, width: '100%', marginInline: 'auto' }}
      >
        <IconBadge icon={SystemUpdateRounded} size={88} radius={44} />
        <Typography component="h1" variant="titleLarge" sx={{ margin: '24px 0 12px' }}>
          {translate.get('label.forced_update_title')}
        </Typography>
        <UpdateDetails cubit={cubit} />
        <Box sx={{ marginTop: '32px', width: '100%', display: 'grid' }}>
          <UpdateButton cubit={cubit} />
        </Box>
      </Stack>
    </Box>
  )
}

function UpdateButton({ cubit }: AppUpdateProps) {
  const translate = useTranslate()
  const isUpdating = useCubitState(cubit, (state) => state.isUpdating)
  return (
    <Button
      ref={useAimedAt()}
      variant="filled"
      disabled={isUpdating}
      startIcon={<BusyIcon icon={SystemUpdateRounded} isBusy={isUpdating} />}
      onClick={cubit.update}
    >
      {translate.get('label.update_now')}
    </Button>
  )
}

/** Shows the installed and the newest version, the release notes, and the error if the update has failed. */
function UpdateDetails({ cubit }: AppUpdateProps) {
  const translate = useTranslate()
  const { decision, failureKey } = useCubitState(cubit)
  if (!decision) return null
  const { installed, latest } = decision
  const notes = releaseNotesIn(translate.language, latest)
  return (
    <Stack spacing="12px">
      <Typography variant="bodyMedium">{translate.get('label.update_available_message')}</Typography>
      <Typography variant="titleSmall" sx={{ color: 'primary.main' }}>
        <bdi dir="ltr">
          {installed.versionName} → {latest.versionName}
        </bdi>
      </Typography>
      {notes && (
        <WrittenText variant="bodySmall" sx={{ color: 'text.secondary', textAlign: 'inherit' }}>
          {notes}
        </WrittenText>
      )}
      {failureKey && (
        <Typography role="alert" variant="bodySmall" sx={{ color: 'error.main' }}>
          {translate.get(failureKey)}
        </Typography>
      )}
    </Stack>
  )
}
