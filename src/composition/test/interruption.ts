type Values<Work> = Work extends (...values: infer Given) => unknown ? Given : never

/**
 * Interrupts work at a chosen point. There is one before and one after each step, and the first is number 0. `killed`:
 * the work never continues, nor do steps that run beside it, as if the application had ended. `failed`: the step
 * throws, as if the connection was lost or the disk full.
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

  /** Counts each call of the method as a step, or only those that `isStep` accepts. */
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

  /** Restores the methods. Returns false if the work ended before it reached the chosen point. */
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
