import { openDatabaseEarly, startDatabaseWorker } from '@/infrastructure/database/start_database_worker'
import { startup } from './core/texts/startup'
import { applyThemeMode, readThemeMode } from './core/theme/theme_mode'
import { StoredPreferences } from './platform/preferences/stored_preferences'
import { WindowTurn } from './platform/window/window_turn'

// What takes time and needs little code begins before the application itself is read.
const early = {
  databaseWorker: startDatabaseWorker(),
  turn: new WindowTurn(() => location.reload()),
  preferences: StoredPreferences.load(),
}
early.turn.isGranted.then((isGranted) => {
  if (isGranted) openDatabaseEarly(early.databaseWorker)
})
// Until then the page's logo stands in the brightness that the user has chosen, not in the phone's.
early.preferences.then(
  (preferences) => applyThemeMode(readThemeMode(preferences)),
  // Whoever cannot start without them says so.
  () => {},
)
import('./application').then(({ run }) => run(early), sayThatLoadingFailed)

/** The connection ended in the middle of the first visit; afterwards the application's files are on the device. */
function sayThatLoadingFailed(error: unknown): void {
  const language = navigator.language.startsWith('fa') ? 0 : 1
  const retry = document.createElement('button')
  retry.textContent = startup['startup.retry'][language]
  retry.onclick = () => location.reload()
  const page = document.createElement('main')
  page.append(startup['startup.failed'][language], document.createElement('br'), retry)
  page.style.cssText = 'padding: 40vh 24px; text-align: center; line-height: 3'
  document.body.replaceChildren(page)
  reportError(error)
}
