import { describe, expect, it } from 'vitest'
import { newPaymentAttempt, withdrawalScope } from '@/domain/payments/payment_attempt'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { PaymentAttemptDao } from './payment_attempt_dao'

function open() {
  const database = openMemoryAppDatabase()
  return {
    attempts: new PaymentAttemptDao(database),
    /** Makes the lock older by this many seconds. */
    age: (seconds: number) =>
      database.run('UPDATE payment_operation_locks SET expires_at=expires_at-?', [seconds]),
    locks: () => database.all('SELECT * FROM payment_operation_locks'),
    payloads: () => database.all('SELECT payload, payment_id FROM payment_attempts'),
  }
}

const attempt = (key: string, paymentId: string | null = null) => newPaymentAttempt({ key, paymentId })
const inProgress = 'payment.operation_in_progress'
const lockLost = 'payment.operation_lock_lost'
const changed = 'payment.attempt_changed'

describe('an attempt', () => {
  it('is the first one that was claimed for its scope, and keeps its payment', async () => {
    const { attempts, payloads } = open()
    const claims = ['k1', 'k2'].map((key) => attempts.claim('a', 'workspace:1', attempt(key)))
    expect(await Promise.all(claims)).toEqual([attempt('k1'), attempt('k1')])
    expect(await attempts.read('b', 'workspace:1')).toBeNull()

    await attempts.save('a', 'workspace:1', attempt('k1', 'p1'))
    await attempts.save('a', 'workspace:1', { ...attempt('k1', 'p1'), redirectUrl: 'https://pay' })
    for (const other of [attempt('k1', 'p2'), attempt('k1'), attempt('k2', 'p1')])
      await expect(attempts.save('a', 'workspace:1', other)).rejects.toThrow(changed)
    expect(await payloads()).toEqual([
      {
        payload: '{"key":"k1","paymentId":"p1","redirectUrl":"https://pay","amountRial":null}',
        payment_id: 'p1',
      },
    ])

    await expect(attempts.clear('a', 'workspace:1', 'k2')).rejects.toThrow(changed)
    await attempts.clear('a', 'workspace:1', 'k1')
    expect(await attempts.read('a', 'workspace:1')).toBeNull()
  })
})

describe('the lock on withdrawals', () => {
  it('keeps all other work away, and ends with the work that holds it', async () => {
    const { attempts, locks } = open()
    const withdrawal = { ...attempt('k1'), resourceId: 'bank' }
    const answer = await attempts.withLock('a', async () => {
      await attempts.claim('a', withdrawalScope, withdrawal)
      await expect(attempts.withLock('a', async () => {})).rejects.toThrow(inProgress)
      return 'done'
    })
    expect([answer, await locks()]).toEqual(['done', []])

    let finish = () => {}
    const other = attempts.withLock('a', () => new Promise<void>((resolve) => (finish = resolve)))
    await expect.poll(locks).toHaveLength(1)
    const refused = [
      () => attempts.withLock('a', async () => {}),
      () => attempts.claim('a', withdrawalScope, attempt('k2')),
      () => attempts.save('a', withdrawalScope, attempt('k1', 'w1')),
      () => attempts.clear('a', withdrawalScope, 'k1'),
    ]
    for (const work of refused) await expect(work()).rejects.toThrow(inProgress)
    await attempts.withLock('b', async () => {})
    await attempts.claim('a', 'workspace:1', attempt('k3'))
    expect(await attempts.read('a', withdrawalScope)).toEqual(withdrawal)
    finish()
    await other

    await expect(attempts.withLock('a', () => Promise.reject(new Error('no')))).rejects.toThrow('no')
    expect(await locks()).toEqual([])
  })

  it('expires after two minutes unless it is renewed, and work that has lost it can neither write nor return a value', async () => {
    const { attempts, age, locks } = open()
    await attempts.withLock('a', async () => {
      await age(100)
      await attempts.refreshLock('a')
      await age(100)
      await attempts.claim('a', withdrawalScope, attempt('k1'))
    })

    let finish = () => {}
    let late: Promise<unknown> = Promise.resolve()
    const overtaken = attempts.withLock('a', async () => {
      await new Promise<void>((resolve) => (finish = resolve))
      await expect(attempts.read('a', withdrawalScope)).rejects.toThrow(lockLost)
      late = new Promise((resolve) => setTimeout(resolve)).then(() =>
        attempts.clear('a', withdrawalScope, 'k1'),
      )
      late.catch(() => {})
    })
    await expect.poll(locks).toHaveLength(1)
    await age(121)
    // Work without a lock is still refused, because a request of the previous holder may be running.
    await expect(attempts.clear('a', withdrawalScope, 'k1')).rejects.toThrow(inProgress)
    await attempts.withLock('a', () => attempts.save('a', withdrawalScope, attempt('k1', 'w1')))
    finish()
    await expect(overtaken).rejects.toThrow(lockLost)
    await expect(late).rejects.toThrow(lockLost)
    expect([await locks(), await attempts.read('a', withdrawalScope)]).toEqual([[], attempt('k1', 'w1')])
  })

  it('expires even if the device’s date was wrong when the work was killed', async () => {
    const { attempts, age, locks } = open()
    void attempts.withLock('a', () => new Promise(() => {}))
    await expect.poll(locks).toHaveLength(1)
    await age(-86_400)
    expect(await attempts.withLock('a', async () => 'done')).toBe('done')
  })
})
