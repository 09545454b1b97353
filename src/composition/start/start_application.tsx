import type { Root } from 'react-dom/client'
import { composeFirstScreen } from '@/composition/service_locator'
import { LaterSubsystems } from '@/composition/subsystem'
import { GlobalErrorHandler } from '@/core/errors/global_error_handler'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { missingAbilities } from '@/platform/abilities/missing_abilities'
import { DatabaseError } from '@/platform/database/database_error'
import { afterNextFrame } from '@/platform/navigation/after_next_frame'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'
import type { WindowTurn } from '@/platform/window/window_turn'
import { StartupNoticePage } from '@/presentation/app/widgets/startup_notice_page'
import { type BrowserDeviceParts, browserDevice } from './device'
import { RootView } from './root_view'
import { StartupTasks } from './startup_tasks'

/** What the page's small entry has begun while it loaded everything else. */
export interface EarlyStart extends BrowserDeviceParts {
  turn: WindowTurn
}

/** From the opened page to the first screen, or to the reason why there is none. */
export async function startApplication(root: Root, { turn, ...parts }: EarlyStart): Promise<void> {
  if (missingAbilities().length > 0) {
    root.render(<StartupNoticePage title="startup.failed" message="startup.unsupported" />)
    return
  }
  if (!(await turn.isGranted)) {
    await new Promise<void>((chosen) =>
      root.render(
        <StartupNoticePage
          title="startup.already_open"
          message="startup.already_open_hint"
          action="startup.use_here"
          onAction={chosen}
        />,
      ),
    )
    await turn.take()
    // The other window may have changed them since.
    parts.preferences = StoredPreferences.load()
  }
  try {
    const services = await composeFirstScreen(await browserDevice(parts))
    services.get(GlobalErrorHandler).install()
    root.render(<RootView services={services} />)
    await new Promise<void>(afterNextFrame)
    services.get(StartupTasks).runAfterFirstFrame()
    // Should their code not come now, whoever needs it asks again.
    services
      .get(LaterSubsystems)
      .begin()
      .catch(() => {})
    // Only now for somebody who is not signed in: the first screen does not need it.
    await services.get(AppDatabase).first('SELECT 1')
  } catch (error) {
    const isFull = error instanceof DatabaseError && error.reason === 'no_space'
    root.render(
      <StartupNoticePage
        title="startup.failed"
        message={isFull ? 'startup.no_space' : 'startup.reload'}
        action="startup.retry"
        onAction={() => location.reload()}
      />,
    )
    throw error
  }
}
