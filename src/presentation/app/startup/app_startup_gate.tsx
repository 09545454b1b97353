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
  /** Called when all checks are passed, and pages may be opened for the account. */
  onReady: () => void
  /** Whether the account has passed the gate before. Then its home page is visible during the checks. */
  isKnown: boolean
  /** Buttons to switch accounts or to sign out, shown if the checks fail. */
  exits: ReactNode
  /** The account's home page. It is rendered at once, but accepts no input until the gate is open. */
  children: ReactNode
}

/** Checks a signed-in account, for example its encryption key, before its home page can be used. */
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
