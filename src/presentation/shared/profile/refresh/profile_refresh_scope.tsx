import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { NEVER } from 'rxjs'
import { GetWorkspaceNamesUseCase } from '@/application/profile/get_workspace_names_use_case'
import { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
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
  /** Null where users appear in no workspace. */
  readonly names: WorkspaceNamesCubit | null
}

const ScopeContext = createContext<Scope | null>(null)
const VisibleUserContext = createContext<string | null>(null)

interface ProfileRefreshScopeProps {
  /** Users appear under the names that they have in this category of a workspace … */
  categoryId?: string
  /** … or, without one, under the full names of their identity. */
  showWorkspaceNames?: boolean
  /** In milliseconds. Profiles that were fetched more recently are not fetched again. */
  maxAge?: number
  children: ReactNode
}

/**
 * Stands around the content of a screen that shows other users, and keeps the profiles up to date that are really in
 * sight there: those that stand in a `VisibleProfileView`.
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
  /** The user's name in the workspace is shown, where there is one. */
  showWorkspaceName?: boolean
  /** One element that stays; its place on the screen counts. */
  children: ReactNode
}

/** Marks what shows a user, so that the scope around it knows of whom the screen tells. */
export function VisibleProfileView({ userId, showWorkspaceName = true, children }: VisibleProfileViewProps) {
  const visible = useContext(ScopeContext)?.visible
  const place = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    const element = place.current?.firstElementChild
    return element ? visible?.mark(element, { userId, showWorkspaceName }) : undefined
  }, [visible, userId, showWorkspaceName])
  return (
    <VisibleUserContext value={userId}>
      <span ref={place} style={{ display: 'contents' }}>
        {children}
      </span>
    </VisibleUserContext>
  )
}

/** Whether a scope keeps this user's profile up to date, so that no view around here has to. */
export function useIsRefreshedByScope(userId: string): boolean {
  const scope = useContext(ScopeContext)
  return useContext(VisibleUserContext) === userId && scope !== null
}

const noNames = { state: withoutNames, stream: NEVER }

interface WorkspaceName {
  /** Null for a user who has none there. */
  name: string | null
  isLoading: boolean
}

/** The name that the user has in the workspace of the screen; null where no workspace is in question. */
export function useWorkspaceName(userId: string): WorkspaceName | null {
  const names = useContext(ScopeContext)?.names
  const name = useCubitState(names ?? noNames, (state) => state.names.get(userId))
  const hasFailure = useCubitState(names ?? noNames, (state) => state.hasFailure)
  return names ? { name: name ?? null, isLoading: name === undefined && !hasFailure } : null
}
