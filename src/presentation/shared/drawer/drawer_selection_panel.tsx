import { Box } from '@mui/material'
import type { ReactNode } from 'react'
import type { AppNavigator } from '@/platform/navigation/navigator'

interface DrawerSelectionPanelOptions {
  /** The element at which the panel opens. */
  anchor: Element
  /** What a screen reader calls the panel; it is not shown. */
  title: string
  build: () => ReactNode
}

/** A small panel whose content closes it with a value (`useClose`); dismissed, it answers nothing. */
export function showDrawerSelectionPanel<T>(
  navigator: AppNavigator,
  { anchor, title, build }: DrawerSelectionPanelOptions,
): Promise<T | undefined> {
  // The size stays as it is when the keyboard comes up.
  const width = Math.min(280, innerWidth - 32)
  const maxHeight = Math.min(340, innerHeight * 0.6)
  return navigator.push<T>(() => <Box sx={{ width, maxHeight, overflow: 'auto' }}>{build()}</Box>, {
    kind: 'panel',
    label: title,
    anchor,
  })
}
