import { combineLatest, exhaustMap, filter, map, startWith } from 'rxjs'
import { ExternalLinkService } from '@/application/device/external_link_service'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppInfoProvider } from '@/domain/device/app_info_provider'
import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { PlatformRemoteDataSource } from '@/infrastructure/errors/platform_remote_data_source'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { ApplicationUpdate } from '@/platform/offline/application_update'
import {
  AppUpdateCubit,
  forcedUpdateName,
  shownUpdate,
} from '@/presentation/features/device/app_update_cubit'

const pages = lazyViews(() => import('@/presentation/features/device/app_update_pages'))

/** New versions of the application. */
export const updates: Subsystem = {
  register(services) {
    services.add(
      AppUpdateCubit,
      (get) =>
        new AppUpdateCubit({
          releases: guarded('AppReleaseRepository', get(PlatformRemoteDataSource), get(Guard)),
          application: get(AppInfoProvider),
          device: get(DeviceInfoProvider),
          files: get(ApplicationUpdate),
          links: get(ExternalLinkService),
          time: get(SecureTimeService),
        }),
    )
  },

  start(get) {
    const cubit = get(AppUpdateCubit)
    get(StartupTasks).addAfterFirstFrame('update', () => cubit.check({ isStart: true }))
    get(StartupTasks).addOnResume('update', cubit.check)
    showUpdates(cubit, get(AppNavigator))
  },
}

/** Shows an update above the open pages, but not while there is unsaved input or a workout is running. */
function showUpdates(cubit: AppUpdateCubit, navigator: AppNavigator): void {
  const shown$ = cubit.stream.pipe(startWith(cubit.state), map(shownUpdate))
  combineLatest([shown$, navigator.routes$])
    .pipe(
      map(([shown]) => shown),
      filter((shown) => shown !== null && !navigator.isHeld),
      // One dialog or page at a time. Closing it changes the open pages, which starts the next check.
      exhaustMap(async (shown) => {
        // Lets all listeners hear of the present change of pages before the next page opens.
        await Promise.resolve()
        if (shown === 'forced') {
          // Shows the page again if a change of the account has closed it, together with all other pages.
          do {
            await navigator.push(() => pages((views) => <views.ForcedUpdateScreen cubit={cubit} />), {
              name: forcedUpdateName,
            })
          } while (shownUpdate(cubit.state) === 'forced')
          return
        }
        await navigator.push(() => pages((views) => <views.FlexibleUpdateDialog cubit={cubit} />), {
          kind: 'dialog',
        })
        if (shownUpdate(cubit.state) === 'flexible') cubit.dismiss()
      }),
    )
    .subscribe()
}
