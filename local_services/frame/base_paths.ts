/** The paths of the back-end services on the application's own origin. The same paths stand in `.env`. */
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

/** Requests below this path control the local services, for example to simulate faults. No real back end has it. */
export const controlPath = '/local-services'

export const isBelow = (path: string, base: string) => path.startsWith(`${base}/`)
