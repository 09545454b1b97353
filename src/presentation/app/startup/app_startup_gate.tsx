import { Box, CircularProgress } from '@mui/material'
import { type ReactNode, useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { Late } from '@/presentation/shared/feedback/late'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import type { StartupGateCubit } from './startup_gate_cubit'

interface AppStartupGateProps {
  createCubit: () => StartupGateCubit<unknown>
  /** Everything is settled: pages may be opened for the account. */
  onReady: () => void
  /** The account has been let in before, so its home page may well be shown while everything is checked. */
  isKnown: boolean
  /** Lead to another account while this one cannot be opened. */
  exits: ReactNode
  /** The account's home page. It is made at once, and takes input when the gate is open. */
  children: ReactNode
}

/** Stands between a signed-in account and its home page. */
export function AppStartupGate({ createCubit, onReady, isKnown, exits, children }: AppStartupGateProps) {
  const translate = useTranslate()
  const gate = useOwned(createCubit)
  const state = useCubitState(gate)
  const isReady = state.phase === 'open' && state.isReady
  useEffect(() => void gate.run(), [gate])
  useEffect(() => {
    if (isReady) onReady()
  }, [isReady, onReady])
  const retry = () => {
    SnackBarHelper.dismiss()
    void gate.run()
  }
  return (
    <>
      <Box inert={state.phase !== 'open'} sx={{ height: '100%', isolation: 'isolate' }}>
        {children}
      </Box>
      {state.phase === 'failed' && (
        <Box
          sx={({ roles }) => ({
            position: 'absolute',
            inset: 0,
            display: 'flex',
            flexDirection: 'column',
            paddingBottom: 'max(16px, env(safe-area-inset-bottom))',
            backgroundColor: roles.surface,
          })}
        >
          <Box sx={{ flex: 1, minHeight: 0, overflow: 'auto' }}>
            <AppRetryFeedback message={translate.get(state.errorKey)} onRetry={retry} />
          </Box>
          {exits}
        </Box>
      )}
      {state.phase === 'checking' && (
        <>
          {!isKnown && (
            <Box sx={({ roles }) => ({ position: 'absolute', inset: 0, backgroundColor: roles.surface })} />
          )}
          <Late>
            <Progress />
          </Late>
        </>
      )}
    </>
  )
}

function Progress() {
  return (
    <Box
      sx={({ roles }) => ({
        position: 'absolute',
        inset: 0,
        display: 'grid',
        placeItems: 'center',
        backgroundColor: withAlpha(roles.surface, 0.8),
      })}
    >
      <CircularProgress />
    </Box>
  )
}
