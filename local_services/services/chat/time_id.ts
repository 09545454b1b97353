import { randomBytes } from 'node:crypto'
import { matching } from '../../frame/fields.ts'

// Messages and changes have version-1 UUIDs as ids. These contain the time, so they can be sorted by it.

export const readTimeId = matching(/^[0-9a-f]{8}-[0-9a-f]{4}-1[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)

// The time counts ticks of 100 nanoseconds from the beginning of the Gregorian calendar.
const millisecond = BigInt(10_000)
const epoch = BigInt('122192928000000000')
const tick = BigInt(1)

/** Returns an id for the time `now`. It is later than the previous one, even if the clock was set back. */
export function timeId(now: number, previous: string | null = null): string {
  const present = BigInt(Math.floor(now)) * millisecond + epoch + tick
  const next = previous === null ? present : ticksOf(previous) + tick
  const time = (next > present ? next : present).toString(16).padStart(15, '0')
  const random = randomBytes(8)
  random.writeUInt8((random.readUInt8() & 0x3f) | 0x80)
  const rest = random.toString('hex')
  return `${time.slice(7)}-${time.slice(3, 7)}-1${time.slice(0, 3)}-${rest.slice(0, 4)}-${rest.slice(4)}`
}

export const timeOf = (id: string): number => Number((ticksOf(id) - epoch) / millisecond)

/** Whether an id is later than another one. Any id is later than none. */
export const isLater = (id: string, than: string | null | undefined): boolean =>
  than === null || than === undefined || orderOf(id) > orderOf(than)

/** Returns the index right after `id` in a list that is sorted by time. */
export function placeAfter(sorted: readonly { id: string }[], id: string | null | undefined): number {
  let [low, high] = [0, sorted.length]
  while (low < high) {
    const middle = (low + high) >> 1
    const entry = sorted[middle]
    if (entry && isLater(entry.id, id)) high = middle
    else low = middle + 1
  }
  return low
}

const orderOf = (id: string) => id.slice(15, 18) + id.slice(9, 13) + id.slice(0, 8)

const ticksOf = (id: string) => BigInt(`0x${orderOf(id)}`)
