import { Box } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

interface DrawerSelectionPanelOptions {
  /** The element at which the panel opens. */
  anchor: Element
  /** What a screen reader calls the panel; it is not shown. */
  title: string
  build: () => ReactNode
}

/** The panel opens under the finger, and the second one of two taps must not choose what stands there. */
function Choice({ build }: Pick<DrawerSelectionPanelOptions, 'build'>) {
  // The size stays as it is when the keyboard comes up.
  const [size] = useState(() => ({
    width: Math.min(280, innerWidth - 32),
    maxHeight: Math.min(340, innerHeight * 0.6),
  }))
  return (
    <Box ref={useAimedAt()} sx={{ ...size, overflow: 'auto' }}>
      {build()}
    </Box>
  )
}

/** A small panel whose content closes it with a value (`useClose`); dismissed, it answers nothing. */
export function showDrawerSelectionPanel<T>(
  navigator: AppNavigator,
  { anchor, title, build }: DrawerSelectionPanelOptions,
): Promise<T | undefined> {
  return navigator.push<T>(() => <Choice build={build} />, { kind: 'panel', label: title, anchor })
}
