import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import type { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import type { NotificationPermission } from '@/platform/notifications/notification_permission'

/** Turns notifications on or off, for all accounts of this device. */
export class SetNotificationsEnabledUseCase extends UseCase<void, boolean> {
  constructor(
    private readonly preferences: Pick<UserPreferencesRepository, 'setNotificationsEnabled'>,
    private readonly permission: Pick<NotificationPermission, 'request'>,
  ) {
    super()
  }

  async call(isEnabled: boolean): Promise<Result<void>> {
    // The user has just tapped the switch, so the browser can ask for permission. The settings page shows the answer.
    if (isEnabled) await this.permission.request()
    try {
      await this.preferences.setNotificationsEnabled(isEnabled)
      return success()
    } catch {
      // The repository has already reported the error.
      return failed(new StorageFailure())
    }
  }
}
