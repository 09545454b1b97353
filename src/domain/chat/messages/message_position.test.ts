import { describe, expect, it } from 'vitest'
import { FormatException } from '@/core/exceptions/format_exception'
import { MessagePosition } from './message_position'

const { compare, compareActivity, compareHeads, compareKeys, key, keyOrNull, later, provisional } =
  MessagePosition

/** Returns the id that the server would create at a time, which is given in steps of 100 ns since the epoch. */
function idAt(ticks: number, end = '8000-000000000000'): string {
  const hex = (BigInt(ticks) + BigInt('122192928000000000')).toString(16).padStart(15, '0')
  return `${hex.slice(7)}-${hex.slice(3, 7)}-1${hex.slice(0, 3)}-${end}`
}

describe('MessagePosition', () => {
  it('puts the most significant part of the time first', () => {
    const id = '01234567-89ab-1def-8000-0000000000ff'
    const bytes = [
      0x1d, 0xef, 0x89, 0xab, 0x01, 0x23, 0x45, 0x67, 0, 0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 0x7f,
    ]
    expect([...key(id)]).toEqual(bytes)
    expect(key(id.toUpperCase())).toEqual(key(id))
    expect([...provisional(0)]).toEqual([0x11, 0xb2, 0x1d, 0xd2, 0x13, 0x81, 0x40, 0, ...Array(8).fill(0)])
  })

  it.each([
    '01234567-89ab-4def-8000-0000000000ff',
    '01234567-89ab-1def-0000-0000000000ff',
    '0123456789ab1def80000000000000ff',
    '',
  ])('refuses "%s"', (id) => {
    expect(() => key(id)).toThrow(new FormatException('Expected a version-1 message UUID'))
    expect(keyOrNull(id)).toBeNull()
  })

  it('sorts messages as the server does, and drafts by the time at which they were sent', () => {
    const inOrder = [
      { messageId: null, sentAt: Number.NEGATIVE_INFINITY },
      { messageId: null, sentAt: 1 },
      // The same tick: the rest is compared as signed bytes.
      { messageId: idAt(10_001, '8000-000000000000'), sentAt: 5 },
      { messageId: idAt(10_001, '8000-00000000007f'), sentAt: 5 },
      { messageId: idAt(10_002, '8000-000000000080'), sentAt: 0 },
      { messageId: null, sentAt: 2 },
      { messageId: null, sentAt: 1e300 },
    ]
    const shuffled = [3, 0, 6, 2, 5, 1, 4].flatMap((i) => inOrder[i] ?? [])
    expect(shuffled.sort(compareHeads)).toEqual(inOrder)
    expect(compare(idAt(1, '8000-000000000080'), idAt(1, '8000-00000000007f'))).toBe(-1)
    expect(compareKeys(new Uint8Array([1]), new Uint8Array([1, 0]))).toBe(-1)
  })

  it('returns the later id: the first one of two equal ids, and the other one instead of null', () => {
    expect(later(idAt(1).toUpperCase(), idAt(1))).toBe(idAt(1).toUpperCase())
    expect(later(null, idAt(1))).toBe(idAt(1))
    expect(later(idAt(2), null)).toBe(idAt(2))
    expect(later(null, null)).toBeNull()
  })

  it('compares chats by their time, then by their message', () => {
    const inOrder = [
      { time: 1, messageId: idAt(9) },
      { time: 2, messageId: null },
      { time: 2, messageId: idAt(1) },
      { time: 2, messageId: idAt(2) },
    ]
    expect([...inOrder].reverse().sort(compareActivity)).toEqual(inOrder)
  })
})
