import { boolean, dateTime, list, object, text } from '@/core/json/json_reader'
import type { DeviceSession, DeviceSessionPage } from '@/domain/account/device_session'

const readDeviceSession = object<DeviceSession>((field) => ({
  id: field('id', text),
  loginId: field('loginId', text),
  clientApp: field('clientApp', text),
  platform: field('platform', text),
  deviceName: field('deviceName', text),
  osVersion: field('osVersion', text),
  lastLoginAtUtc: field('lastLoginAtUtc', dateTime),
  isCurrent: field('isCurrent', boolean),
}))

export const readDeviceSessionPage = object<DeviceSessionPage>((field) => ({
  items: field('items', list(readDeviceSession)),
  nextCursor: field('nextCursor', text, null),
}))
