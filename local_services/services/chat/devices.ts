import type { State } from '../../frame/state.ts'
import { isLater } from './time_id.ts'

/** What was delivered to one device. Each device gets what it has missed, even if others have it already. */
export interface Device {
  readonly since: number
  /** By the peer's id: the last ordinary (not timed) message that counts as delivered to the device. */
  readonly deliveredThrough: Record<string, string>
  /** When the device last reconnected and got what it had missed. */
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

  // A new device reads earlier messages in the history. It is only sent messages that no other device has acknowledged.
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

/** Notes that the device has everything up to the message. An earlier message than before changes nothing. */
export function confirmDelivery({ deliveredThrough }: Device, peerId: string, messageId: string) {
  if (isLater(messageId, deliveredThrough[peerId])) deliveredThrough[peerId] = messageId
}
