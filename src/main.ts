// The build writes the version into these modules. Imported here, they make each version change this small file, not a
// large one.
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

// Starts slow work that needs little code, before the application's own code is loaded.
const early = {
  turn: new WindowTurn(() => location.reload()),
  databaseWorker: startDatabaseWorker(),
  preferences: StoredPreferences.load(),
  secureStorage: new SealedStorage(),
}
// In development, the styles can change while the version stays the same.
const keptStyles = import.meta.env.PROD ? findKeptStyles() : null
// Styles are only stored for signed-in users, so the user most likely still is signed in.
if (keptStyles) readFiles('signed-in')
// The prerendered first screen asks for a phone number. Users who have requested a code already, or are signed in, do
// not need it.
const isNewUser = early.secureStorage.keys('').then(
  (keys) => !keys.some((key) => key.startsWith(signInStepPrefix) || key.startsWith(accessTokenPrefix)),
  () => false,
)
// Once the logo has been drawn, restores the stored styles, while the storages are still answering.
const stylesReady = new Promise<void>(afterNextFrame).then(() => {
  if (keptStyles) restoreStyles(keptStyles)
  // Loads the font in advance. Otherwise the first text would request it, and would be laid out twice: first in a
  // fallback font.
  document.fonts.load('1em Vazirmatn', 'ا a').catch(() => {})
})
// Only the window with the turn may use the database file. Any other ends its worker, which may have opened it already.
const turnKnown = early.turn.isGranted.then((isGranted) => {
  // No other window writes to the secure storage any more, which `readEarly` requires.
  if (isGranted) return early.secureStorage.readEarly()
  early.databaseWorker.terminate()
})
const firstScreenShown = early.preferences.then(
  (preferences) => {
    // Until the application appears, the page shows its logo in the light or dark mode that the user has chosen. If the
    // application cannot start, the error message is in the user's language.
    applyThemeMode(readThemeMode(preferences))
    const language = readLanguage(preferences)
    document.documentElement.lang = language
    const isSignedIn = preferences.getString(lastUserIdKey) !== null
    readFiles(isSignedIn ? 'signed-in' : 'signed-out')
    return !isSignedIn && language === 'fa' && showFirstScreen()
  },
  // The application cannot start without the preferences, and shows an error message: in the phone's language.
  () => {
    document.documentElement.lang = navigator.language.startsWith('fa') ? 'fa' : 'en'
    return false
  },
)
// The application is loaded only now, because these answers could not be handled while its code is evaluated.
Promise.all([firstScreenShown, turnKnown, stylesReady])
  .then(() => import('./run_application'))
  .then(async ({ run }) => run({ ...early, isDrawn: await firstScreenShown }), sayThatLoadingFailed)

/** Shows new users the prerendered first screen (Persian, usual font size). Returns whether it is shown. */
async function showFirstScreen(): Promise<boolean> {
  const root = document.querySelector('#root')
  const hasUsualLetters = getComputedStyle(document.documentElement).fontSize === '16px'
  // The prerendered screen uses `light-dark()`, which older browsers do not know.
  const isWanted = hasLightDark && (await isNewUser) && (await early.turn.isGranted)
  if (!firstScreenDrawing || !root || !hasUsualLetters || !isWanted) return false
  root.innerHTML = firstScreenDrawing
  document.head.append(...root.querySelectorAll('style'))
  const field = root.querySelector('input')
  if (field) field.value = takeEarlyText()
  field?.focus()
  // Waits until the screen is painted, because nothing is painted while the application's code is evaluated.
  await new Promise<void>(afterNextFrame)
  return true
}

/** Makes the browser load the scripts that only this kind of start needs. `name_scripts.ts` lists them in the page. */
function readFiles(start: 'signed-in' | 'signed-out'): void {
  for (const link of document.querySelectorAll<HTMLLinkElement>(`link[rel="${start}"]`)) {
    const script = document.createElement('script')
    script.crossOrigin = ''
    script.src = link.href
    link.replaceWith(script)
  }
}

/**
 * Says that the application could not be loaded. Usually the connection was lost during the first visit: afterwards,
 * the files are on the device.
 */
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
