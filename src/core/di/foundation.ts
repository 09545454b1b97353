/*
 * Registers the services that the other subsystems build on: error reporting, HTTP, event buses,
 * preferences and time. Lazy entries are factories that look up their parts on first use, so they
 * may name a service that a later stage registers. Order matters where a lookup happens at once:
 * data builds the time service and waits for it, and core fetches the engine and AuthStateManager
 * directly. Requests go from AppHttpClient to the unnamed HttpEngine, which carries the
 * AuthInterceptor from the core stage on. What ErrorSink captures goes on to
 * ReportClientErrorUseCase.
 */
import { ApplicationEventPublisher } from '@/application/abstractions/application_event_publisher'
import { ApplicationEventStream } from '@/application/abstractions/application_event_stream'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { ClipboardService } from '@/application/abstractions/clipboard_service'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { ExternalLinkService } from '@/application/abstractions/external_link_service'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { TokenRefreshService } from '@/application/abstractions/token_refresh_service'
import { ApplicationEventBus } from '@/application/services/application_event_bus'
import { DomainEventBus } from '@/application/services/domain_event_bus'
import { ErrorReportQueueService } from '@/application/services/error_report_queue_service'
import { ReportClientErrorUseCase } from '@/application/use_cases/platform/report_client_error_use_case'
import { AppInfoProvider } from '@/domain/ports/app_info_provider'
import { ClientInstallationProvider } from '@/domain/ports/client_installation_provider'
import { DeviceInfoProvider } from '@/domain/ports/device_info_provider'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { BrowserNetworkAvailability } from '@/infrastructure/adapters/browser_network_availability'
import { BuildAppInfoProvider } from '@/infrastructure/adapters/build_app_info_provider'
import { ClientInstallationProviderImpl } from '@/infrastructure/adapters/client_installation_provider_impl'
import { ClipboardServiceImpl } from '@/infrastructure/adapters/clipboard_service_impl'
import { ExternalLinkServiceImpl } from '@/infrastructure/adapters/external_link_service_impl'
import { MonotonicClockImpl } from '@/infrastructure/adapters/monotonic_clock_impl'
import { SecureTimeServiceImpl } from '@/infrastructure/adapters/secure_time_service_impl'
import { PlatformRemoteDataSource } from '@/infrastructure/data_sources/remote/platform_remote_data_source'
import { HttpClientImpl } from '@/infrastructure/http/http_client_impl'
import { AuthInterceptor } from '@/infrastructure/http/interceptor/auth_interceptor'
import { PreferencesAppLanguageProvider } from '@/infrastructure/http/preferences_app_language_provider'
import { ClientErrorRepositoryImpl } from '@/infrastructure/repositories/client_error_repository_impl'
import { UserPreferencesRepositoryImpl } from '@/infrastructure/repositories/user_preferences_repository_impl'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { HttpEngine } from '@/platform/http/http_engine'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { AppNavigator } from '@/platform/navigation/navigator'
import { Preferences } from '@/platform/preferences/preferences'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { DefaultErrorSink } from '../errors/default_error_sink'
import { DefaultGuard } from '../errors/default_guard'
import { ErrorSink } from '../errors/error_sink'
import { GlobalErrorHandler } from '../errors/global_error_handler'
import { Guard } from '../errors/guard'
import { AppHttpClient } from '../network/app_http_client'
import { StartupTasks } from './startup_tasks'
import type { Subsystem } from './subsystem'

/** The engine without interceptors, for refreshing tokens and for sending a refused request once more. */
export const retryEngine = 'retry'

/** What every subsystem stands on. */
export const foundation: Subsystem = {
  foundation(services) {
    // Both callbacks look their service up when an error is captured, not when the sink is made.
    // An early lookup would run in a circle: ReportClientErrorUseCase needs
    // ErrorReportQueueService, then AppHttpClient, UserPreferencesRepository and Guard, and Guard
    // needs this ErrorSink. Before the application stage the use case is not registered yet; if
    // the lookup throws, DefaultErrorSink swallows it, and a failing account lookup counts as no
    // account.
    services.registerLazySingleton(
      ErrorSink,
      () =>
        new DefaultErrorSink(
          (captured) => services.get(ReportClientErrorUseCase).call(captured),
          () => services.get(AuthStateManager).currentUserId,
        ),
    )
    services.registerLazySingleton(Guard, () => new DefaultGuard(services.get(ErrorSink)))
    // Both engines share the key HttpEngine and differ only by name. A lookup that forgets the
    // name gets the engine with the AuthInterceptor, and a repeated request sent there would pass
    // through that interceptor again.
    services.registerLazySingleton(HttpEngine, () => new HttpEngine(), retryEngine)
    services.registerLazySingleton(HttpEngine, () => new HttpEngine())
    // NetworkAvailability and UserPreferencesRepository are registered in the data stage, so
    // nothing may ask for this client during the foundation stage.
    services.registerLazySingleton(
      AppHttpClient,
      () =>
        new HttpClientImpl(
          services.get(HttpEngine),
          services.get(NetworkAvailability),
          new PreferencesAppLanguageProvider(services.get(UserPreferencesRepository)),
        ),
    )
    services.registerSingleton(AppNavigator, new AppNavigator())
    services.registerSingleton(StartupTasks, new StartupTasks(services))

    // One bus is registered under two keys, so that what goes in through the publisher comes out
    // of the stream. Two separate instances would leave the listeners without events.
    const domainEvents = new DomainEventBus()
    services.registerSingleton(DomainEventPublisher, domainEvents)
    services.registerSingleton(DomainEventStream, domainEvents)
    const applicationEvents = new ApplicationEventBus()
    services.registerSingleton(ApplicationEventPublisher, applicationEvents)
    services.registerSingleton(ApplicationEventStream, applicationEvents)
  },

  async data(services) {
    services.registerLazySingleton(
      UserPreferencesRepository,
      () => new UserPreferencesRepositoryImpl(services.get(Preferences), services.get(Guard)),
    )
    services.registerLazySingleton(
      NetworkAvailability,
      () => new BrowserNetworkAvailability(services.get(Connectivity)),
    )
    services.registerLazySingleton(AppInfoProvider, () => new BuildAppInfoProvider())
    services.registerLazySingleton(
      ClientInstallationProvider,
      () => new ClientInstallationProviderImpl(services.get(SecureStorage), services.get(DeviceInfoProvider)),
    )
    services.registerLazySingleton(
      ErrorReportQueueService,
      () =>
        new ErrorReportQueueService(
          new ClientErrorRepositoryImpl(new PlatformRemoteDataSource(services.get(AppHttpClient))),
        ),
    )
    // SecureStorage and AppLifecycle are looked up right here and must already be registered, for
    // instance by the device, whose part of a stage runs first. StartupTasks is looked up only
    // when the cleanup callback runs.
    const time = new SecureTimeServiceImpl(
      services.get(SecureStorage),
      new MonotonicClockImpl(),
      services.get(AppLifecycle),
      () => services.get(StartupTasks).runCleanup(),
    )
    // Everything above is registered before this first await, and so before the data stage of the
    // subsystems listed after this one starts. SecureTimeService is not: other subsystems may use
    // it from the application stage on, but not count on it during data. If init rejects, it stays
    // unregistered and the start ends.
    await time.init()
    services.registerSingleton(SecureTimeService, time)
  },

  application(services) {
    services.registerLazySingleton(ClipboardService, () => new ClipboardServiceImpl())
    services.registerLazySingleton(ExternalLinkService, () => new ExternalLinkServiceImpl())
    services.registerLazySingleton(
      ReportClientErrorUseCase,
      () =>
        new ReportClientErrorUseCase(
          services.get(ErrorReportQueueService),
          services.get(AppInfoProvider),
          services.get(DeviceInfoProvider),
        ),
    )
  },

  // The engine usually exists by now, because the E2eeKeyStore made in the application stage pulls
  // in AppHttpClient. The interceptor therefore has to be pushed onto that shared instance; a new
  // engine would leave the client without it. TokenRefreshService and AuthStateManager are fetched
  // at once, so they must be registered before this stage gets here.
  core(services) {
    services
      .get(HttpEngine)
      .interceptors.push(
        new AuthInterceptor(
          services.get(HttpEngine, retryEngine),
          services.get(TokenRefreshService),
          services.get(AuthStateManager),
          services.get(ErrorSink),
        ),
      )
    // Lazy, so no handler exists until something asks for it.
    services.registerLazySingleton(GlobalErrorHandler, () => new GlobalErrorHandler(services.get(ErrorSink)))
  },
}
