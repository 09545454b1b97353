/** Where the back-end services live on the application's own origin; the same paths stand in `.env`. */
export const basePaths = [
  '/chat/api',
  '/file/api',
  '/fitness/api/v1',
  '/images',
  '/notification/api/notifications',
  '/platform/api/v1',
  '/search/api',
  '/security/api/v1',
  '/sports-aggregate/api/v1',
  '/wallet/api/v1',
  '/workspace/api',
] as const

export type BasePath = (typeof basePaths)[number]

export const socketPath = '/chat'

/** Requests under this path steer the local services; no real back end has it. */
export const controlPath = '/local-services'

export const isBelow = (path: string, base: string) => path.startsWith(`${base}/`)
