import DirectionsRunRounded from '@mui/icons-material/DirectionsRunRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import GroupsRounded from '@mui/icons-material/GroupsRounded'
import type { SvgIcon } from '@mui/material'
import type { ReactNode } from 'react'
import type { Observable } from 'rxjs'
import type { Language } from '@/core/texts/language'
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

interface DrawerPlace {
  name: string
  /** Of a group, whose entries open below it. Without one they stand alone. */
  heading?: { title: TextKey; icon: typeof SvgIcon }
}

/** From top to bottom. */
export const drawerPlaces = [
  { name: 'training', heading: { title: 'workout.member.personal_tools', icon: DirectionsRunRounded } },
  { name: 'programs', heading: { title: 'workout.dashboard.workout_menu', icon: FitnessCenterRounded } },
  { name: 'athletes', heading: { title: 'workout.dashboard.athletes_menu', icon: GroupsRounded } },
  { name: 'orders' },
  { name: 'purchases' },
  { name: 'earnings' },
  { name: 'notifications' },
  { name: 'requests' },
] as const satisfies DrawerPlace[]

export interface DrawerEntry {
  place: (typeof drawerPlaces)[number]['name']
  title: TextKey
  icon: typeof SvgIcon
  /** One line below the title. */
  subtitle?: (situation: DrawerSituation, language: Language) => string
  /** How many things wait there for the account. */
  watchWaiting?: (accountId: string) => Observable<number>
  /** Always, if it is not said. */
  isShown?: (situation: DrawerSituation) => boolean
  /** The page that it opens. */
  build: (situation: DrawerSituation) => ReactNode
}

/** Where features register what they add to the drawer. Those of one place stand in the order of registration. */
export class DrawerEntries {
  private readonly all: DrawerEntry[] = []

  add(...entries: DrawerEntry[]): void {
    this.all.push(...entries)
  }

  /** What the drawer shows at a place. */
  at(place: DrawerEntry['place'], situation: DrawerSituation): DrawerEntry[] {
    return this.all.filter((entry) => entry.place === place && (entry.isShown?.(situation) ?? true))
  }
}
