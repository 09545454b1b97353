import { AuthStateManager } from '@/application/account/auth_state_manager'
import { composeFirstScreen } from '@/composition/service_locator'
import { LaterSubsystems } from '@/composition/subsystem'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import type { TextKey } from '@/core/texts/text_table'
import { keepStyles } from '@/core/theme/style_sheets'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { databaseFileName } from '@/infrastructure/database/database_file_name'
import { startDatabaseWorker } from '@/infrastructure/database/start_database_worker'
import { isStorageForbidden, missingAbilities } from '@/platform/abilities/missing_abilities'
import { DatabaseError } from '@/platform/database/database_error'
import { setDatabaseAside } from '@/platform/database/database_folder'
import { afterNextFrame } from '@/platform/navigation/after_next_frame'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'
import type { WindowTurn } from '@/platform/window/window_turn'
import { StartupNoticePage } from '@/presentation/app/widgets/startup_notice_page'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { type BrowserDeviceParts, browserDevice } from './device'
import { FirstScreen } from './first_screen'
import type { PageRoot } from './page_root'
import { StartupTasks } from './startup_tasks'

/** Parts that were started early, most of them by `main.ts` while the rest of the code was loading. */
export interface EarlyStart extends BrowserDeviceParts {
  turn: WindowTurn
}

const retry = { action: 'startup.retry', onAction: () => location.reload() } as const

/** Starts the application and shows the first screen, or the reason why it cannot start. */
export async function startApplication(root: PageRoot, { turn, ...parts }: EarlyStart): Promise<void> {
  if (missingAbilities().length > 0) {
    root.end(<StartupNoticePage title="startup.failed" message="startup.unsupported" />)
    return
  }
  if (isStorageForbidden()) {
    root.end(<StartupNoticePage title="startup.failed" message="startup.storage_forbidden" {...retry} />)
    return
  }
  try {
    if (!(await turn.isGranted)) await takeTurn(root, turn, parts)
    const onUnreadableDatabase = () => root.end(<DamagedDatabaseNotice />)
    const services = await composeFirstScreen(await browserDevice({ ...parts, onUnreadableDatabase }))
    services.get(GlobalErrorHandler).install()
    const later = services.get(LaterSubsystems)
    // Loads the rest first, so that the home page appears in one piece. If that fails, the startup gate retries and
    // shows any error.
    const isSignedIn = services.get(AuthStateManager).currentUserId !== null
    if (isSignedIn) await later.begin().catch(() => {})
    else await services.get(AccountRouteBuilder).preload()
    const view = <FirstScreen services={services} />
    if (isSignedIn) root.show(view)
    else root.hydrate(view)
    await new Promise<void>(afterNextFrame)
    keepStyles({ isWanted: isSignedIn })
    services.get(StartupTasks).runAfterFirstFrame()
    // If nobody is signed in, loads the rest in advance for a sign-in.
    later.begin().catch(() => {})
    // Checks that the database can be opened. This comes last, because the first screen of a new user does not need it.
    await services.get(AppDatabase).first('SELECT 1')
  } catch (error) {
    root.end(<StartupNoticePage title="startup.failed" message={explain(error)} {...retry} />)
    throw error
  }
}

function explain(error: unknown): TextKey {
  const reason = error instanceof DatabaseError ? error.reason : null
  if (reason === 'no_space') return 'startup.no_space'
  return reason === 'failed' ? 'startup.browser_failed' : 'startup.reload'
}

/** Another window is running the application: asks the user whether to use this one instead, and then takes over. */
async function takeTurn(root: PageRoot, turn: WindowTurn, parts: BrowserDeviceParts): Promise<void> {
  await new Promise<void>((chosen) =>
    root.show(
      <StartupNoticePage
        title="startup.already_open"
        message="startup.already_open_hint"
        action="startup.use_here"
        onAction={chosen}
      />,
    ),
  )
  await turn.take()
  // The other window may have changed the preferences since they were loaded.
  parts.preferences = StoredPreferences.load()
  // The first worker was terminated, to leave the database file to the other window.
  parts.databaseWorker = startDatabaseWorker()
}

function DamagedDatabaseNotice() {
  const startOver = () => void setDatabaseAside(databaseFileName).finally(() => location.reload())
  return (
    <StartupNoticePage
      title="startup.failed"
      message="startup.damaged"
      {...retry}
      lastResort="startup.start_over"
      onLastResort={startOver}
    />
  )
}
