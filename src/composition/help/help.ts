import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { AppInfoProvider } from '@/domain/device/app_info_provider'
import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { HelpRepository } from '@/domain/help/help_repository'
import { HelpRemoteDataSource } from '@/infrastructure/help/help_remote_data_source'
import { HelpRepositoryImpl } from '@/infrastructure/help/help_repository_impl'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'

const pages = lazyViews(() => import('./help_pages'))

/** Requests for support, and reports about others. */
export const help: Subsystem = {
  register(services) {
    services.addClass(HelpRemoteDataSource, AppHttpClient, AppInfoProvider, DeviceInfoProvider)
    services.add(HelpRepository, (get) => new HelpRepositoryImpl(get(HelpRemoteDataSource), get(Guard)))
    services.add(HelpRouteBuilder, (get) => ({
      buildHelp: (accountId) => pages(({ buildHelp }) => buildHelp(get, accountId)),
      openReport: (accountId, target) => {
        if (target.userId === accountId) return
        void get(AppNavigator).push(() => pages(({ buildReport }) => buildReport(get, accountId, target)))
      },
    }))
  },
}
