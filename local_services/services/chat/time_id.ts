import { randomBytes } from 'node:crypto'
import { matching } from '../../frame/fields.ts'

// Messages and changes are named by version-1 UUIDs: the name carries its time, and so the order of things.

export const readTimeId = matching(/^[0-9a-f]{8}-[0-9a-f]{4}-1[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)

// The time counts ticks of 100 nanoseconds from the beginning of the Gregorian calendar.
const millisecond = BigInt(10_000)
const epoch = BigInt('122192928000000000')
const tick = BigInt(1)

/** A name for what happens now; later than the previous one, whatever the clock says. */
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

/** Whether something came after something else; anything comes after nothing. */
export const isLater = (id: string, than: string | null | undefined): boolean =>
  than === null || than === undefined || orderOf(id) > orderOf(than)

/** The place right behind `id` in a list that is sorted by time. */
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
