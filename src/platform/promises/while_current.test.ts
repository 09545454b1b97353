import { expect, it } from 'vitest'
import { ObsoleteWorkException, whileCurrent } from './while_current'

it('passes on results and errors only while the work is wanted', async () => {
  let isWanted = true
  const still = whileCurrent(() => isWanted)
  expect(await still(Promise.resolve(1))).toBe(1)
  await expect(still(Promise.reject(new Error('broken')))).rejects.toThrow('broken')
  const late = [still(Promise.resolve(2)), still(Promise.reject(new Error('broken')))]
  isWanted = false
  for (const answer of late) await expect(answer).rejects.toThrow(ObsoleteWorkException)
})
