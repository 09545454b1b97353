import { expect, it, vi } from 'vitest'

const native = new Function(
  'make',
  'return (async () => { try { await make() } catch (e) { return e.message } })()',
)

it('does not report an error that unlowered code catches', async () => {
  const reported = vi.fn()
  // In Node the run itself fails by an error that is reported.
  globalThis.addEventListener?.('error', reported)
  const fail = async () => {
    await Promise.resolve()
    throw new Error('known')
  }
  expect(await native(fail)).toBe('known')
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(reported).not.toHaveBeenCalled()
})
