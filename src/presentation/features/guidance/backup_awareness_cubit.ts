import { filter } from 'rxjs'
import type { GetCachedEndToEndEncryptionSettingUseCase } from '@/application/keys/get_cached_end_to_end_encryption_setting_use_case'
import { hasKeyBackupSettingKey } from '@/domain/settings/user_setting_keys'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { Cubit } from '@/platform/state_holders/cubit'

/** Whether the account's key has a backup, as far as this device knows; null while it does not. */
export class BackupAwarenessCubit extends Cubit<boolean | null> {
  constructor(
    private readonly accountId: string,
    private readonly getHasBackup: Pick<GetCachedEndToEndEncryptionSettingUseCase, 'call'>,
    { saved }: Pick<UserSettingRepository, 'saved'>,
  ) {
    super(null)
    const news = saved.pipe(
      filter((setting) => setting.accountId === accountId && setting.key === hasKeyBackupSettingKey),
    )
    this.own(news.subscribe(() => void this.look()))
    void this.look()
  }

  private async look(): Promise<void> {
    const wanted = this.begin('look')
    const hasBackup = await this.getHasBackup.call(this.accountId)
    // What was known before is better than no answer.
    if (wanted() && hasBackup.ok && hasBackup.value !== null) this.emit(hasBackup.value)
  }
}
