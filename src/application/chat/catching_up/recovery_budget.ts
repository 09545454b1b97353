/**
 * How much of the `RecoveryBudget` a request takes: usually one share, but all of them if its answer may hold a very
 * large message.
 */
export type RecoveryShare = 'usual' | 'whole'

const shares = 4

/**
 * Lets only a few requests run at a time, for example to limit the memory that their answers take together. First come,
 * first served: otherwise small requests could hold up a large one for ever.
 */
export class RecoveryBudget {
  private free = shares
  private readonly waiting: { readonly size: number; readonly begin: () => void }[] = []

  async use<T>(share: RecoveryShare, work: () => Promise<T>): Promise<T> {
    const size = share === 'whole' ? shares : 1
    await new Promise<void>((begin) => {
      this.waiting.push({ size, begin })
      this.admit()
    })
    try {
      return await work()
    } finally {
      this.free += size
      this.admit()
    }
  }

  private admit(): void {
    for (let [next] = this.waiting; next && next.size <= this.free; [next] = this.waiting) {
      this.waiting.shift()
      this.free -= next.size
      next.begin()
    }
  }
}
