import type { State } from '../../frame/state.ts'
import { isLater } from './time_id.ts'

/** What one device of an account has been given. Each gets what it missed, whatever the others have. */
export interface Device {
  readonly since: number
  /** For each peer, the last ordinary message that the device has confirmed. */
  readonly deliveredThrough: Record<string, string>
  /** When it last came back and heard of what it had missed. */
  caughtUpAt: number
}

interface Connected {
  readonly userId: string
  readonly deviceId: string
}

export function deviceOf(state: State, { userId, deviceId }: Connected, now: number): Device {
  const devices = state.table<Device>('chat_devices')
  const key = `${userId}/${deviceId}`
  const known = devices.get(key)
  if (known) return known

  // A new device reads the past in the history; only what no device has had yet is delivered to it.
  const device: Device = { since: now, deliveredThrough: {}, caughtUpAt: now }
  for (const [other, { deliveredThrough }] of devices) {
    if (!other.startsWith(`${userId}/`)) continue
    for (const [peerId, messageId] of Object.entries(deliveredThrough)) {
      confirmDelivery(device, peerId, messageId)
    }
  }
  devices.set(key, device)
  return device
}

/** Only ever moves forward. */
export function confirmDelivery({ deliveredThrough }: Device, peerId: string, messageId: string) {
  if (isLater(messageId, deliveredThrough[peerId])) deliveredThrough[peerId] = messageId
}
