import { expect, it } from 'vitest'
import { Cubit } from './cubit'

class Work extends Cubit<readonly string[]> {
  readonly do = (name: string, work: Promise<void>): Promise<void> =>
    this.once('work', async () => {
      this.emit([...this.state, name])
      await work
    })
}

it('`once` runs its work one at a time, again after it has ended or failed, and never after the holder is closed', async () => {
  const holder = new Work([])
  const broken = new Promise<void>((_, reject) => setTimeout(reject, 10, new Error('broken work')))
  const done = holder.do('first', broken)
  await holder.do('too early', Promise.resolve())
  await expect(done).rejects.toThrow('broken work')
  await holder.do('second', Promise.resolve())
  holder.close()
  await holder.do('too late', Promise.resolve())
  expect(holder.state).toEqual(['first', 'second'])
})
