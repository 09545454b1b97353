const platforms = ['android', 'ios', 'windows', 'macos', 'linux', 'web', 'unknown'] as const

export type ClientPlatform = (typeof platforms)[number]

export function parseClientPlatform(text: string): ClientPlatform {
  return platforms.find((platform) => platform === text.toLowerCase()) ?? 'unknown'
}

/** What the services are told about the device. */
export interface DeviceSnapshot {
  platform: ClientPlatform
  osVersion: string
  model: string
  manufacturer: string
  /** The language alone, such as "fa". */
  locale: string
  isPhysicalDevice: boolean
}

export const unknownDevice: Readonly<DeviceSnapshot> = {
  platform: 'unknown',
  osVersion: 'unknown',
  model: 'unknown',
  manufacturer: '',
  locale: 'en',
  isPhysicalDevice: true,
}
