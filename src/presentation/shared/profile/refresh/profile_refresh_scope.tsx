import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { NEVER } from 'rxjs'
import { GetWorkspaceNamesUseCase } from '@/application/profile/get_workspace_names_use_case'
import { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { useWhileInSight } from '@/platform/navigation/in_sight'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useAccountId } from '@/presentation/shared/account/use_account_id'
import { ProfileRefreshCubit } from './profile_refresh_cubit'
import { VisibleProfiles } from './visible_profiles'
import { WorkspaceNamesCubit, withoutNames } from './workspace_names_cubit'

const hour = 3_600_000

interface Scope {
  readonly visible: VisibleProfiles
  /** Null if the screen shows no names from a workspace. */
  readonly names: WorkspaceNamesCubit | null
}

const ScopeContext = createContext<Scope | null>(null)
const VisibleUserContext = createContext<string | null>(null)

interface ProfileRefreshScopeProps {
  /** The workspace category from which `showWorkspaceNames` takes the names. */
  categoryId?: string
  /** Also loads the names that users have in the category or, without a category, their full names. */
  showWorkspaceNames?: boolean
  /** In milliseconds. Profiles that were fetched more recently are not fetched again. */
  maxAge?: number
  children: ReactNode
}

/**
 * To be put around the content of a screen that shows other users. Keeps the profiles up to date that are visible
 * there. Each of them has to be shown in a `VisibleProfileView`.
 */
export function ProfileRefreshScope({
  categoryId = '',
  showWorkspaceNames = false,
  maxAge = hour,
  children,
}: ProfileRefreshScopeProps) {
  const accountId = useAccountId() ?? ''
  const refreshProfiles = useService(RefreshProfilesUseCase)
  const getNames = useService(GetWorkspaceNamesUseCase)
  const hasCategory = showWorkspaceNames && categoryId !== ''
  const includeSecurityNames = showWorkspaceNames && !hasCategory
  const [visible] = useState(() => new VisibleProfiles())
  const refresh = useOwned(
    () => new ProfileRefreshCubit(refreshProfiles, { accountId, maxAge, includeSecurityNames }),
    `${accountId}/${maxAge}/${includeSecurityNames}`,
  )
  const names = useOwned(
    () => new WorkspaceNamesCubit(getNames, { accountId, categoryId }),
    `${accountId}/${categoryId}`,
  )
  const isInFront = useIsInFront()
  useEffect(() => {
    const tell = () => {
      refresh.show(isInFront ? visible.userIds() : new Set())
      names.show(isInFront && hasCategory ? visible.userIdsWithWorkspaceNames() : null)
    }
    tell()
    const subscription = visible.changes.subscribe(tell)
    return () => subscription.unsubscribe()
  }, [visible, refresh, names, isInFront, hasCategory])
  const scope = useMemo(() => ({ visible, names: hasCategory ? names : null }), [visible, names, hasCategory])
  return <ScopeContext value={scope}>{children}</ScopeContext>
}

interface VisibleProfileViewProps {
  userId: string
  /** Whether the user's name in the workspace is shown, too. */
  showWorkspaceName?: boolean
  /** A single element that is not replaced later. The user counts as visible while this element is on the screen. */
  children: ReactNode
}

/** Marks the view of a user, so that the scope around it knows which users are visible. */
export function VisibleProfileView({ userId, showWorkspaceName = true, children }: VisibleProfileViewProps) {
  const visible = useContext(ScopeContext)?.visible
  const place = useRef<HTMLSpanElement>(null)
  const mark = useCallback(() => {
    const element = place.current?.firstElementChild
    return (element && visible?.mark(element, { userId, showWorkspaceName })) ?? (() => {})
  }, [visible, userId, showWorkspaceName])
  useWhileInSight(mark)
  return (
    <VisibleUserContext value={userId}>
      <span ref={place} style={{ display: 'contents' }}>
        {children}
      </span>
    </VisibleUserContext>
  )
}

/** Whether the surrounding scope keeps this user's profile up to date, so that the view does not have to. */
export function useIsRefreshedByScope(userId: string): boolean {
  const scope = useContext(ScopeContext)
  return useContext(VisibleUserContext) === userId && scope !== null
}

const noNames = { state: withoutNames, stream: NEVER }

interface WorkspaceName {
  /** Null while it is loading, if it could not be loaded, and for a user who has no name there. */
  name: string | null
  isLoading: boolean
}

/** Returns the user's name in the workspace of the screen; null if the screen shows no names from a workspace. */
export function useWorkspaceName(userId: string): WorkspaceName | null {
  const names = useContext(ScopeContext)?.names
  const name = useCubitState(names ?? noNames, (state) => state.names.get(userId))
  const hasFailure = useCubitState(names ?? noNames, (state) => state.hasFailure)
  return names ? { name: name ?? null, isLoading: name === undefined && !hasFailure } : null
}
