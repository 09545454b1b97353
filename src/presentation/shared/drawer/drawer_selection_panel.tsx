import { Box, type BoxProps } from '@mui/material'
import type { ReactNode } from 'react'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

interface DrawerSelectionPanelOptions {
  /** The element at which the panel opens. */
  anchor: Element
  /** What a screen reader calls the panel; it is not shown. */
  title: string
  build: () => ReactNode
}

/** The panel opens under the finger. The second tap of a double tap must not choose an option there. */
const Choice = (props: BoxProps) => <Box ref={useAimedAt()} {...props} />

/**
 * Opens a small panel. Resolves with the value with which its content closes it (`useClose`); undefined if the user
 * dismisses it.
 */
export function showDrawerSelectionPanel<T>(
  navigator: AppNavigator,
  { anchor, title, build }: DrawerSelectionPanelOptions,
): Promise<T | undefined> {
  // Measured only once, so that the panel keeps its size when the on-screen keyboard opens.
  const width = Math.min(280, innerWidth - 32)
  const maxHeight = Math.min(340, innerHeight * 0.6)
  return navigator.push<T>(() => <Choice sx={{ width, maxHeight, overflow: 'auto' }}>{build()}</Choice>, {
    kind: 'panel',
    label: title,
    anchor,
  })
}
