/** How much of the budget an answer may take: usually a share, and all of it for a message that is larger. */
export type RecoveryShare = 'usual' | 'whole'

const shares = 4

/**
 * Bounds what the answers with messages that waited may hold in memory together. Whoever comes first has the first
 * turn, so a large message is not overtaken for ever by small ones.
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
