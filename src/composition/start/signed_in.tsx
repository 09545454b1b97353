/*
 * Renders the startup gate at once and puts the home page inside it as soon as the later
 * subsystems have begun. The gate calls `prepare` through its actions, and that call also makes
 * the page appear.
 */
import { useCallback, useState } from 'react'
import { LaterSubsystems } from '@/composition/subsystem'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountExits } from '@/presentation/app/navigation/account_exits'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { HomeRouteBuilder } from '@/presentation/app/routing/home_route_builder'
import { AppStartupGate } from '@/presentation/app/startup/app_startup_gate'
import { createStartupGate } from './startup_gate'

/** Shows the home page, once its code has loaded, behind the gate that asks for a missing key or incomplete profile. */
export function SignedIn({ get, userId }: { get: Lookup; userId: string }) {
  const readiness = get(AccountNavigationReadiness)
  const later = get(LaterSubsystems)
  // True from the first render if the subsystems have already begun, so the page need not wait for
  // `prepare`.
  const [isThere, setIsThere] = useState(later.haveBegun)
  const prepare = async () => {
    // If this rejects, the flag stays false and the error reaches the gate's guard.
    await later.begin()
    setIsThere(true)
  }
  const onReady = useCallback(() => readiness.startupReady(userId), [readiness, userId])
  return (
    <AppStartupGate
      createCubit={() => createStartupGate(get, userId, prepare)}
      onReady={onReady}
      isKnown={readiness.isKnown(userId)}
      exits={<AccountExits userId={userId} />}
    >
      {isThere && get(HomeRouteBuilder).buildHome(userId)}
    </AppStartupGate>
  )
}
