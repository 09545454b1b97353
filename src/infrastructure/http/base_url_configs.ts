import { ReleaseEndpoints } from './release_endpoints'

/** The name of each address in the build's environment. The addresses are checked in this order. */
const settings = {
  notificationServiceBaseAddress: 'TAVORA_NOTIFICATION_BASE_URL',
  securityBaseAddress: 'TAVORA_SECURITY_BASE_URL',
  webSocketBaseAddress: 'TAVORA_WEBSOCKET_BASE_URL',
  fileServiceBaseAddress: 'TAVORA_FILE_BASE_URL',
  chatServiceBaseAddress: 'TAVORA_CHAT_BASE_URL',
  workspaceServiceBaseAddress: 'TAVORA_WORKSPACE_BASE_URL',
  walletServiceBaseAddress: 'TAVORA_WALLET_BASE_URL',
  searchServiceBaseAddress: 'TAVORA_SEARCH_BASE_URL',
  imagesBaseAddress: 'TAVORA_IMAGES_BASE_URL',
  platformServiceBaseAddress: 'TAVORA_PLATFORM_BASE_URL',
  fitnessServiceBaseAddress: 'TAVORA_FITNESS_BASE_URL',
  sportsWorkspaceAggregateBaseAddress: 'TAVORA_SPORTS_AGGREGATE_BASE_URL',
}

type BaseAddresses = { readonly [Name in keyof typeof settings]: string }

/**
 * The addresses of the back-end services, as the build defines them. Reading any of them throws if a single one is
 * invalid.
 */
export const BaseUrlConfigs = Object.defineProperties(
  {},
  Object.fromEntries(Object.entries(settings).map(([name, key]) => [name, { get: () => required(key) }])),
) as BaseAddresses

function required(key: string): string {
  const address = addressOf(key, import.meta.env, location.origin)
  if (address.trim() === '') throw new Error(`${key} must be supplied as a build-time definition.`)
  checkBaseUrls(import.meta.env, location.origin)
  return address
}

type Environment = Readonly<Record<string, unknown>>

/** Throws for the first address that is missing or invalid. */
export function checkBaseUrls(env: Environment, origin: string): void {
  for (const key of Object.values(settings)) {
    ReleaseEndpoints.validate(key, addressOf(key, env, origin), schemeOf(key))
  }
}

/** Returns the configured address. A path is resolved on the application's own origin. */
function addressOf(key: string, env: Environment, origin: string): string {
  const configured = env[key]
  if (typeof configured !== 'string') return ''
  if (!configured.startsWith('/')) return configured
  return (schemeOf(key) === 'wss' ? origin.replace(/^http/, 'ws') : origin) + configured
}

const schemeOf = (key: string) => (key === settings.webSocketBaseAddress ? 'wss' : 'https')
