import { wait } from './wait'

const shortPause = 10

/**
 * Collects items that are requested one by one, for example by the rows of a list, and processes them in a few batches.
 * A batch starts when it is full, or when no item has been added for a moment.
 */
export class BatchQueue<Item> {
  private waiting: Item[] = []
  private isGathering = false

  constructor(
    private readonly batchSize: number,
    /** Processes a batch and reports the outcome to each item. Must not reject. */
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
