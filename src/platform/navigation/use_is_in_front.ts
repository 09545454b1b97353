import { useMemo } from 'react'
import { merge } from 'rxjs'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { useIsCovered } from './in_sight'

/**
 * Whether the user can see the view: no other page covers it, its tab is not hidden, and neither is the application.
 */
export function useIsInFront(): boolean {
  const lifecycle = useService(AppLifecycle)
  const changes = useMemo(() => merge(lifecycle.resumed$, lifecycle.hidden$), [lifecycle])
  const isVisible = useLatest(changes, () => lifecycle.isVisible)
  return !useIsCovered() && isVisible
}
