import { startup } from './core/texts/startup'
import { startDatabaseWorker } from './platform/database/start_database_worker'

// The database's engine takes as long to load as the application itself: both begin at once.
const databaseWorker = startDatabaseWorker()
import('./application').then(({ run }) => run(databaseWorker), sayThatLoadingFailed)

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
