import { filter } from 'rxjs'
import type { AccountSafeguards } from '@/application/account/account_safeguards'
import { Cubit } from '@/platform/state_holders/cubit'

/** Whether the account's key has a backup, as far as this device knows; null if it does not know. */
export class BackupAwarenessCubit extends Cubit<boolean | null> {
  constructor(
    private readonly accountId: string,
    private readonly safeguards: Pick<AccountSafeguards, 'hasKeyBackup' | 'changes'>,
  ) {
    super(null)
    const news = safeguards.changes.pipe(filter((changed) => changed === accountId))
    this.own(news.subscribe(() => void this.look()))
    void this.look()
  }

  private async look(): Promise<void> {
    const wanted = this.begin('look')
    const hasBackup = await this.safeguards.hasKeyBackup(this.accountId)
    // Without an answer, the last known value stays.
    if (wanted() && hasBackup.ok && hasBackup.value !== null) this.emit(hasBackup.value)
  }
}
