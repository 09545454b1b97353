import { createRequire } from 'node:module'
import type Sharp from 'sharp'

/**
 * It takes a moment to load, which nobody shall wait for who starts the services; and not by `import`, which ends
 * with whoever has started them from the sources.
 */
export const loadSharp = (): typeof Sharp => createRequire(import.meta.url)('sharp')
