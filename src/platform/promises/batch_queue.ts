import { wait } from './wait'

const shortPause = 10

/**
 * Gathers what is asked for one by one, as the rows of a list do, and has it done in a few batches: as soon as one
 * is full, or nobody has asked for a moment.
 */
export class BatchQueue<Item> {
  private waiting: Item[] = []
  private isGathering = false

  constructor(
    private readonly batchSize: number,
    /** Tells each item its outcome; must not fail. */
    private readonly run: (batch: Item[]) => Promise<void>,
  ) {}

  add(...items: readonly Item[]): void {
    this.waiting.push(...items)
    if (!this.isGathering) void this.gather()
  }

  private async gather(): Promise<void> {
    this.isGathering = true
    for (let known = 0; known < this.waiting.length && known < this.batchSize; ) {
      known = this.waiting.length
      await wait(shortPause)
    }
    this.isGathering = false
    const items = this.waiting
    this.waiting = []
    while (items.length > 0) await this.run(items.splice(0, this.batchSize))
  }
}
