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
  /** The selected workspace. */
  workspace: UserWorkspace | null
  /** How many orders of workspaces are open. */
  openOrders: number
}

interface DrawerPlace {
  name: string
  /** The heading of a group of entries, which can be expanded. Without a heading, the entries need no expanding. */
  heading?: { title: TextKey; icon: typeof SvgIcon }
}

/** The places for entries, from top to bottom. */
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
  /** Emits the number for the entry's badge: how many things wait for the account on the page. */
  watchWaiting?: (accountId: string) => Observable<number>
  /** Without it, the entry is always shown. */
  isShown?: (situation: DrawerSituation) => boolean
  /** Builds the page that the entry opens. */
  build: (situation: DrawerSituation) => ReactNode
}

/** Features register their entries for the drawer here. At each place, they appear in the order of registration. */
export class DrawerEntries {
  private readonly all: DrawerEntry[] = []

  add(...entries: DrawerEntry[]): void {
    this.all.push(...entries)
  }

  /** Returns the entries that the drawer shows at a place. */
  at(place: DrawerEntry['place'], situation: DrawerSituation): DrawerEntry[] {
    return this.all.filter((entry) => entry.place === place && (entry.isShown?.(situation) ?? true))
  }
}
