import type { SecureTimeService } from '@/application/device/secure_time_service'
import { type JsonReader, orNull, parseJson } from '@/core/json/json_reader'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

export class StepLocalDataSource<Step extends { otpExpiresAt: Date }> {
  constructor(
    private readonly storage: SecureStorage,
    private readonly time: Pick<SecureTimeService, 'now'>,
    private readonly key: string,
    private readonly read: JsonReader<Step>,
  ) {}

  async find(): Promise<Step | null> {
    const stored = (await this.storage.readIntact([this.key]))[this.key]
    const step = stored ? parseJson(stored, orNull(this.read)) : null
    if (step && step.otpExpiresAt.getTime() > this.time.now()) return step
    if (stored) await this.delete()
    return null
  }

  save(step: Step): Promise<void> {
    return this.storage.write(this.key, JSON.stringify(step))
  }

  delete(): Promise<void> {
    return this.storage.delete(this.key)
  }
}
