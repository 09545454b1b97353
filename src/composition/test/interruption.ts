type Values<Work> = Work extends (...values: infer Given) => unknown ? Given : never

/**
 * Breaks work off at one of the points before and after each of its steps, the first of which is 0. `killed`: there it
 * ends for ever, with all that runs beside it, as with its application. `failed`: the step fails, as with a lost
 * connection or a full disk.
 */
export class Interruption {
  readonly isKilled: Promise<'killed'>
  private kill = () => {}
  private readonly endings: (() => void)[] = []

  constructor(
    private left: number,
    private readonly how: 'killed' | 'failed',
  ) {
    this.isKilled = new Promise((resolve) => {
      this.kill = () => resolve('killed')
    })
  }

  /** Each call of the method is a step, or each one that `isStep` picks. */
  watch<Holder extends object, Name extends keyof Holder>(
    holder: Holder,
    name: Name,
    isStep: (...values: Values<Holder[Name]>) => boolean = () => true,
  ): this {
    const work = holder[name]
    if (typeof work !== 'function') throw new TypeError(`${String(name)} is no method.`)
    holder[name] = new Proxy(work, {
      apply: async (_, self, values: Values<Holder[Name]>) => {
        if (!isStep(...values)) return Reflect.apply(work, self, values)
        await this.pass()
        const answer = await Reflect.apply(work, self, values)
        await this.pass()
        return answer
      },
    })
    this.endings.push(() => {
      holder[name] = work
    })
    return this
  }

  /** False when the work had fewer points. */
  end(): boolean {
    for (const end of this.endings) end()
    return this.left < 0
  }

  private async pass(): Promise<void> {
    const left = this.left--
    if (left > 0 || (left < 0 && this.how === 'failed')) return
    if (this.how === 'failed') throw new Error('Broken off')
    this.kill()
    await new Promise(() => {})
  }
}
