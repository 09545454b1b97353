/**
 * How much of the `RecoveryBudget` an answer with waiting messages may take: usually one share, but all of them for a
 * very large message.
 */
export type RecoveryShare = 'usual' | 'whole'

const shares = 4

/**
 * Limits the memory that answers with waiting messages take together. First come, first served: otherwise small
 * requests could hold up a large one for ever.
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
