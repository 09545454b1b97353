import { BaseUrlConfigs } from './base_url_configs'

type AddressBuilder = (path: TemplateStringsArray, ...segments: (string | number)[]) => URL

/**
 * Addresses under a service: chatService`blocks/${userId}`. Each value becomes exactly one segment of the path,
 * whatever it holds: user names come from a peer's message, identifiers from push messages.
 */
function under(base: () => string): AddressBuilder {
  return (path, ...segments) => new URL(base() + String.raw({ raw: path }, ...segments.map(encodeSegment)))
}

export const chatService = under(() => BaseUrlConfigs.chatServiceBaseAddress)
export const fileService = under(() => BaseUrlConfigs.fileServiceBaseAddress)
export const fitnessService = under(() => BaseUrlConfigs.fitnessServiceBaseAddress)
export const notificationService = under(() => BaseUrlConfigs.notificationServiceBaseAddress)
export const platformService = under(() => BaseUrlConfigs.platformServiceBaseAddress)
export const searchService = under(() => BaseUrlConfigs.searchServiceBaseAddress)
export const securityService = under(() => BaseUrlConfigs.securityBaseAddress)
export const sportsAggregateService = under(() => BaseUrlConfigs.sportsWorkspaceAggregateBaseAddress)
export const walletService = under(() => BaseUrlConfigs.walletServiceBaseAddress)
export const workspaceService = under(() => BaseUrlConfigs.workspaceServiceBaseAddress)

function encodeSegment(value: string | number): string {
  const segment = encodeURIComponent(value)
  if (['', '.', '..'].includes(segment))
    throw new RangeError('A path segment must not be empty, "." or "..".')
  return segment
}
