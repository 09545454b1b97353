/*
 * Registers the remote data source and the repository of the help feature, with the services that
 * each is built from.
 */
import type { Subsystems } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { AppInfoProvider } from '@/domain/device/app_info_provider'
import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { HelpRepository } from '@/domain/help/help_repository'
import { HelpRemoteDataSource } from '@/infrastructure/help/help_remote_data_source'
import { HelpRepositoryImpl } from '@/infrastructure/help/help_repository_impl'

export function register(services: Subsystems): void {
  services.addClass(HelpRemoteDataSource, AppHttpClient, AppInfoProvider, DeviceInfoProvider)
  // Registered under `HelpRepository`, so that callers depend on that type and not on the
  // implementation chosen here.
  services.add(HelpRepository, (get) => new HelpRepositoryImpl(get(HelpRemoteDataSource), get(Guard)))
}
