import { afterEach, expect, it, vi } from 'vitest'

const native = new Function(
  'make',
  'return (async () => { try { await make() } catch (e) { return e.message } })()',
)
const reports = vi.spyOn(console, 'error').mockImplementation(() => {})

afterEach(() => reports.mockClear())

it('does not report an error that unlowered code catches', async () => {
  const fail = async () => {
    await Promise.resolve()
    throw new Error('known')
  }
  expect(await native(fail)).toBe('known')
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(reports).not.toHaveBeenCalled()
})
