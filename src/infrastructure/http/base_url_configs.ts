import { type EndpointKey, ReleaseEndpoints } from './release_endpoints'

/** Where the back-end services are, as the build defines it. Any read fails when any of the addresses is wrong. */
export const BaseUrlConfigs = {
  get chatServiceBaseAddress(): string {
    return required('TAVORA_CHAT_BASE_URL')
  },
  get fileServiceBaseAddress(): string {
    return required('TAVORA_FILE_BASE_URL')
  },
  get fitnessServiceBaseAddress(): string {
    return required('TAVORA_FITNESS_BASE_URL')
  },
  get imagesBaseAddress(): string {
    return required('TAVORA_IMAGES_BASE_URL')
  },
  get notificationServiceBaseAddress(): string {
    return required('TAVORA_NOTIFICATION_BASE_URL')
  },
  get platformServiceBaseAddress(): string {
    return required('TAVORA_PLATFORM_BASE_URL')
  },
  get searchServiceBaseAddress(): string {
    return required('TAVORA_SEARCH_BASE_URL')
  },
  get securityBaseAddress(): string {
    return required('TAVORA_SECURITY_BASE_URL')
  },
  get sportsWorkspaceAggregateBaseAddress(): string {
    return required('TAVORA_SPORTS_AGGREGATE_BASE_URL')
  },
  get walletServiceBaseAddress(): string {
    return required('TAVORA_WALLET_BASE_URL')
  },
  get webSocketBaseAddress(): string {
    return required('TAVORA_WEBSOCKET_BASE_URL')
  },
  get workspaceServiceBaseAddress(): string {
    return required('TAVORA_WORKSPACE_BASE_URL')
  },
}

function required(key: EndpointKey): string {
  const address = addressOf(key)
  if (address.trim() === '') throw new Error(`${key} must be supplied as a build-time definition.`)
  ReleaseEndpoints.validate(addressOf)
  return address
}

/** A path stands for one on the application's own origin. */
function addressOf(key: EndpointKey): string {
  const configured: unknown = import.meta.env[key]
  if (typeof configured !== 'string') return ''
  if (!configured.startsWith('/')) return configured
  const origin =
    key === 'TAVORA_WEBSOCKET_BASE_URL' ? location.origin.replace(/^http/, 'ws') : location.origin
  return origin + configured
}
