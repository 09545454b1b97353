import { createRequire } from 'node:module'
import type Sharp from 'sharp'

/**
 * Loads the image library only when it is needed, so that the services start faster. This is not an `import()`, because
 * that fails for `npm run look`: the module runner that has loaded the services is closed by then.
 */
export const loadSharp = (): typeof Sharp => createRequire(import.meta.url)('sharp')
