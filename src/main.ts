// The version gets into their code. Here, a new one changes this small file and not the whole application.
import '@/infrastructure/device/build_app_info_provider'
import '@/infrastructure/http/base_url_configs'
import { firstScreenDrawing } from '@/composition/start/first_screen_drawing'
import { accessTokenPrefix, signInStepPrefix } from '@/infrastructure/account/sign_in_keys'
import { startDatabaseWorker } from '@/infrastructure/database/start_database_worker'
import { lastUserIdKey } from '@/infrastructure/settings/last_user_id_key'
import { keepEarlyText, takeEarlyText } from '@/presentation/features/account/widgets/early_text'
import { readLanguage } from './core/texts/read_language'
import { startup } from './core/texts/startup'
import { findKeptStyles, restoreStyles } from './core/theme/kept_styles'
import { hasLightDark, standInForLightDark } from './core/theme/light_dark'
import { applyThemeMode, readThemeMode } from './core/theme/theme_mode'
import { afterNextFrame } from './platform/navigation/after_next_frame'
import { StoredPreferences } from './platform/preferences/stored_preferences'
import { SealedStorage } from './platform/secure_storage/sealed_storage'
import { WindowTurn } from './platform/window/window_turn'

if (!hasLightDark) standInForLightDark()

// What takes time and needs little code begins before the application itself is read.
const early = {
  turn: new WindowTurn(() => location.reload()),
  databaseWorker: startDatabaseWorker(),
  preferences: StoredPreferences.load(),
  secureStorage: new SealedStorage(),
}
// In development the styles change while their version stays.
const keptStyles = import.meta.env.PROD ? findKeptStyles() : null
// Whoever was signed in most likely still is.
if (keptStyles) readFiles('signed-in')
// Whoever has asked for a code, or is signed in after all, is not asked for a number.
const isNewUser = early.secureStorage.keys('').then(
  (keys) => !keys.some((key) => key.startsWith(signInStepPrefix) || key.startsWith(accessTokenPrefix)),
  () => false,
)
// While the storages answer, and the logo is there.
const stylesReady = new Promise<void>(afterNextFrame).then(() => {
  if (keptStyles) restoreStyles(keptStyles)
  // Otherwise it would be asked for by the first text, and that would be laid out twice, first in some other font.
  document.fonts.load('1em Vazirmatn', 'ا a').catch(() => {})
})
// The file belongs to the window that has the turn; this one's worker may have been faster.
const turnKnown = early.turn.isGranted.then((isGranted) => {
  // From now on nobody else writes there.
  if (isGranted) return early.secureStorage.readEarly()
  early.databaseWorker.terminate()
})
const firstScreenShown = early.preferences.then(
  (preferences) => {
    // Until the application shows itself, the page's logo stands in the brightness that the user has chosen; and should
    // it not start, that is told in their language.
    applyThemeMode(readThemeMode(preferences))
    const language = readLanguage(preferences)
    document.documentElement.lang = language
    const isSignedIn = preferences.getString(lastUserIdKey) !== null
    readFiles(isSignedIn ? 'signed-in' : 'signed-out')
    return !isSignedIn && language === 'fa' && showFirstScreen()
  },
  // Whoever cannot start without them says so, in the phone's language.
  () => {
    document.documentElement.lang = navigator.language.startsWith('fa') ? 'fa' : 'en'
    return false
  },
)
// Not at once: while the application is being read, nobody hears these answers.
Promise.all([firstScreenShown, turnKnown, stylesReady])
  .then(() => import('./run_application'))
  .then(async ({ run }) => run({ ...early, isDrawn: await firstScreenShown }), sayThatLoadingFailed)

/** As the build has drawn it, in Persian and with letters of the usual size. */
async function showFirstScreen(): Promise<boolean> {
  const root = document.querySelector('#root')
  const hasUsualLetters = getComputedStyle(document.documentElement).fontSize === '16px'
  // Its colours are those of newer engines.
  const isWanted = hasLightDark && (await isNewUser) && (await early.turn.isGranted)
  if (!firstScreenDrawing || !root || !hasUsualLetters || !isWanted) return false
  root.innerHTML = firstScreenDrawing
  document.head.append(...root.querySelectorAll('style'))
  const field = root.querySelector('input')
  if (field) field.value = takeEarlyText()
  field?.focus()
  // Once the application is being read, nothing is painted for a while.
  await new Promise<void>(afterNextFrame)
  return true
}

/** Lets the browser read what only such starts need; `name_scripts.ts` has named them in the page. */
function readFiles(start: 'signed-in' | 'signed-out'): void {
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[rel="${start}"]`)) {
    const script = document.createElement('script')
    script.crossOrigin = ''
    script.src = link.href
    link.replaceWith(script)
  }
}

/** The connection ended in the middle of the first visit; afterwards the application's files are on the device. */
function sayThatLoadingFailed(error: unknown): void {
  keepEarlyText(document)
  const language = document.documentElement.lang === 'en' ? 1 : 0
  const retry = document.createElement('button')
  retry.textContent = startup['startup.retry'][language]
  retry.onclick = () => location.reload()
  const page = document.createElement('main')
  page.append(startup['startup.failed'][language], document.createElement('br'), retry)
  page.style.cssText = 'padding: 40vh 24px; text-align: center; line-height: 3'
  document.body.replaceChildren(page)
  reportError(error)
}
