import type { SvgIcon } from '@mui/material'
import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'

/** What the drawer's entries depend on. */
export interface DrawerSituation {
  accountId: string
  /** The one that is open. */
  workspace: UserWorkspace | null
  /** Orders of workspaces that wait for something. */
  openOrders: number
}

/** The groups that open below their heading, and the entries that stand alone, from top to bottom. */
export const drawerPlaces = [
  'training',
  'programs',
  'athletes',
  'orders',
  'purchases',
  'earnings',
  'notifications',
  'requests',
] as const

export interface DrawerEntry {
  place: (typeof drawerPlaces)[number]
  title: TextKey
  icon: typeof SvgIcon
  /** One line below the title. */
  subtitle?: (situation: DrawerSituation) => string
  /** Always, if it is not said. */
  isShown?: (situation: DrawerSituation) => boolean
  /** The page that it opens. The drawer asks again whether account and workspace are still the same. */
  build: (situation: DrawerSituation) => ReactNode
}

/** Where features register what they add to the drawer. Those of one place stand in the order of registration. */
export class DrawerEntries {
  readonly all: DrawerEntry[] = []

  add(...entries: DrawerEntry[]): void {
    this.all.push(...entries)
  }
}
