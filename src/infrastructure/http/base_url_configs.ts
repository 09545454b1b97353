import { ReleaseEndpoints } from './release_endpoints'

/** What the build calls each address; they are checked in this order. */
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

/** Where the back-end services are, as the build defines it. Any read fails when any of the addresses is wrong. */
export const BaseUrlConfigs = Object.defineProperties(
  {},
  Object.fromEntries(Object.entries(settings).map(([name, key]) => [name, { get: () => required(key) }])),
) as BaseAddresses

function required(key: string): string {
  const address = addressOf(key)
  if (address.trim() === '') throw new Error(`${key} must be supplied as a build-time definition.`)
  for (const each of Object.values(settings)) ReleaseEndpoints.validate(each, addressOf(each), schemeOf(each))
  return address
}

/** A path stands for one on the application's own origin. */
function addressOf(key: string): string {
  const configured: unknown = import.meta.env[key]
  if (typeof configured !== 'string') return ''
  if (!configured.startsWith('/')) return configured
  const { origin } = location
  return (schemeOf(key) === 'wss' ? origin.replace(/^http/, 'ws') : origin) + configured
}

const schemeOf = (key: string) => (key === settings.webSocketBaseAddress ? 'wss' : 'https')
