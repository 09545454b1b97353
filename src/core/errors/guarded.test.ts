import { expect, it } from 'vitest'
import { DefaultGuard } from './default_guard'
import { UnknownFailure } from './failure'
import { guarded } from './guarded'
import { failed, success } from './result'

class Scale {
  constructor(private readonly unit: string) {}

  async weigh(amount: number): Promise<string> {
    if (amount < 0) throw new RangeError('lighter than nothing')
    return `${amount} ${this.unit}`
  }
}

it('returns a value or a failure, and reports errors under the name of the operation', async () => {
  const reports: string[] = []
  const guard = new DefaultGuard({ capture: (error, origin) => reports.push(`${origin} ${error}`) })
  const scale = guarded('Scale', new Scale('kg'), guard)
  expect(await scale.weigh(5)).toEqual(success('5 kg'))
  expect(await scale.weigh(-5)).toEqual(failed(new UnknownFailure()))
  expect(reports).toEqual(['Guard:Scale.weigh RangeError: lighter than nothing'])
})
