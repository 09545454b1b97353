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

/** It opens under the finger, and the second one of two taps must not choose what stands there. */
const Choice = (props: BoxProps) => <Box ref={useAimedAt()} {...props} />

/** A small panel whose content closes it with a value (`useClose`); dismissed, it answers nothing. */
export function showDrawerSelectionPanel<T>(
  navigator: AppNavigator,
  { anchor, title, build }: DrawerSelectionPanelOptions,
): Promise<T | undefined> {
  // The size stays as it is when the keyboard comes up.
  const width = Math.min(280, innerWidth - 32)
  const maxHeight = Math.min(340, innerHeight * 0.6)
  return navigator.push<T>(() => <Choice sx={{ width, maxHeight, overflow: 'auto' }}>{build()}</Choice>, {
    kind: 'panel',
    label: title,
    anchor,
  })
}
