import { BaseUrlConfigs } from './base_url_configs'

type AddressBuilder = (path: TemplateStringsArray, ...segments: (string | number)[]) => URL

/**
 * Returns a function that builds URLs of a service: chatService`blocks/${userId}`. Each value becomes exactly one
 * segment of the path, or is refused: user names can come from a peer's message, and identifiers from push messages.
 */
function under(base: keyof typeof BaseUrlConfigs): AddressBuilder {
  return (path, ...segments) =>
    new URL(BaseUrlConfigs[base] + String.raw({ raw: path }, ...segments.map(encodeSegment)))
}

export const chatService = under('chatServiceBaseAddress')
export const fileService = under('fileServiceBaseAddress')
export const fitnessService = under('fitnessServiceBaseAddress')
export const notificationService = under('notificationServiceBaseAddress')
export const platformService = under('platformServiceBaseAddress')
export const searchService = under('searchServiceBaseAddress')
export const securityService = under('securityBaseAddress')
export const sportsAggregateService = under('sportsWorkspaceAggregateBaseAddress')
export const walletService = under('walletServiceBaseAddress')
export const workspaceService = under('workspaceServiceBaseAddress')

function encodeSegment(value: string | number): string {
  const segment = encodeURIComponent(value)
  if (['', '.', '..'].includes(segment))
    throw new RangeError('A path segment must not be empty, "." or "..".')
  return segment
}
