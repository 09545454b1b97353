import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ClipboardService } from '@/application/device/clipboard_service'
import { ExternalLinkService } from '@/application/device/external_link_service'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { ErrorReportQueueService } from '@/application/errors/error_report_queue_service'
import { ReportClientErrorUseCase } from '@/application/errors/report_client_error_use_case'
import { DomainEventBus } from '@/application/events/domain_event_bus'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import type { Subsystem } from '@/composition/subsystem'
import { DefaultErrorSink } from '@/core/errors/default_error_sink'
import { DefaultGuard } from '@/core/errors/default_guard'
import { ErrorSink } from '@/core/errors/error_sink'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { AppInfoProvider } from '@/domain/device/app_info_provider'
import { ClientInstallationProvider } from '@/domain/device/client_installation_provider'
import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { MonotonicClock } from '@/domain/device/monotonic_clock'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { TokenRefreshServiceImpl } from '@/infrastructure/account/token_refresh_service_impl'
import { BrowserNetworkAvailability } from '@/infrastructure/device/browser_network_availability'
import { BuildAppInfoProvider } from '@/infrastructure/device/build_app_info_provider'
import { ClientInstallationProviderImpl } from '@/infrastructure/device/client_installation_provider_impl'
import { ClipboardServiceImpl } from '@/infrastructure/device/clipboard_service_impl'
import { ExternalLinkServiceImpl } from '@/infrastructure/device/external_link_service_impl'
import { MonotonicClockImpl } from '@/infrastructure/device/monotonic_clock_impl'
import { SecureTimeServiceImpl } from '@/infrastructure/device/secure_time_service_impl'
import { ServiceClock } from '@/infrastructure/device/service_clock'
import { ClientErrorRepositoryImpl } from '@/infrastructure/errors/client_error_repository_impl'
import { PlatformRemoteDataSource } from '@/infrastructure/errors/platform_remote_data_source'
import { HttpClientImpl } from '@/infrastructure/http/http_client_impl'
import { AuthInterceptor } from '@/infrastructure/http/interceptor/auth_interceptor'
import { PreferencesAppLanguageProvider } from '@/infrastructure/http/preferences_app_language_provider'
import { UserPreferencesRepositoryImpl } from '@/infrastructure/settings/user_preferences_repository_impl'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { HttpEngine } from '@/platform/http/http_engine'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { AppNavigator } from '@/platform/navigation/navigator'
import { Preferences } from '@/platform/preferences/preferences'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { StartupTasks } from './startup_tasks'

/** Names the HTTP engine without interceptors, which refreshes tokens and repeats requests that were refused. */
export const retryEngine = 'retry'

/** Services that all subsystems use, such as HTTP, error reports, events, settings and clocks. */
export const foundation: Subsystem = {
  register(services) {
    services.add(
      ErrorSink,
      (get) =>
        new DefaultErrorSink(
          (captured) => get(ReportClientErrorUseCase).call(captured),
          () => get(AuthStateManager).currentUserId,
        ),
    )
    services.add(Guard, (get) => new DefaultGuard(get(ErrorSink)))
    services.addClass(GlobalErrorHandler, ErrorSink)
    services.addClass(ReportClientErrorUseCase, ErrorReportQueueService, AppInfoProvider, DeviceInfoProvider)
    services.addClass(ErrorReportQueueService, ClientErrorRepositoryImpl)
    services.addClass(ClientErrorRepositoryImpl, PlatformRemoteDataSource)
    services.addClass(PlatformRemoteDataSource, AppHttpClient)

    services.add(HttpEngine, () => new HttpEngine(), retryEngine)
    services.add(HttpEngine, (get) => {
      const engine = new HttpEngine()
      engine.interceptors.push(get(AuthInterceptor))
      return engine
    })
    services.add(
      AuthInterceptor,
      (get) =>
        new AuthInterceptor(
          get(HttpEngine, retryEngine),
          get(TokenRefreshServiceImpl),
          get(AuthStateManager),
          get(ErrorSink),
        ),
    )
    services.add(
      AppHttpClient,
      (get) =>
        new HttpClientImpl(
          get(HttpEngine),
          get(NetworkAvailability),
          get(PreferencesAppLanguageProvider),
          get(ServiceClock),
        ),
    )
    services.addClass(ServiceClock, Preferences)
    services.addClass(PreferencesAppLanguageProvider, UserPreferencesRepository)
    services.add(NetworkAvailability, (get) => new BrowserNetworkAvailability(get(Connectivity)))

    services.addClass(DomainEventBus)
    services.add(DomainEventPublisher, (get) => get(DomainEventBus))
    services.add(DomainEventStream, (get) => get(DomainEventBus))

    services.add(
      UserPreferencesRepository,
      (get) => new UserPreferencesRepositoryImpl(get(Preferences), get(Guard)),
    )
    services.add(
      ClientInstallationProvider,
      (get) => new ClientInstallationProviderImpl(get(SecureStorage), get(DeviceInfoProvider)),
    )
    services.add(AppInfoProvider, () => new BuildAppInfoProvider())
    services.add(ClipboardService, () => new ClipboardServiceImpl())
    services.add(ExternalLinkService, () => new ExternalLinkServiceImpl())
    services.add(MonotonicClock, () => new MonotonicClockImpl())
    services.addClass(AppNavigator)
    services.addClass(StartupTasks, Guard)
    services.add(
      SecureTimeServiceImpl,
      (get) =>
        new SecureTimeServiceImpl(get(SecureStorage), get(MonotonicClock), get(AppLifecycle), () =>
          get(StartupTasks).runCleanup(),
        ),
    )
    services.add(SecureTimeService, (get) => get(SecureTimeServiceImpl))
  },

  start: (get) => get(SecureTimeServiceImpl).init(),
}
