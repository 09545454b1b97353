import type { AppDatabase } from '@/infrastructure/database/app_database'

const ofAthlete = `account_id=?1 AND substr(document_key,1,11)='assignment/'
  AND json_extract(value,'$.athleteId')=?2`

/**
 * Stored assignments carry the athlete's measurements, from which the next run works out its loads. What is recorded
 * here changes them at once, so that a run without a network has them too.
 */
export class StoredMeasurementsDao {
  constructor(private readonly database: AppDatabase) {}

  /** `day` is "2025-03-01". One measured before the stored one changes nothing. */
  async saveBodyWeight(
    accountId: string,
    athleteId: string,
    { day, weightKg }: { day: string; weightKg: number },
  ): Promise<void> {
    await this.database.run(
      `UPDATE workout_local_documents
       SET value=json_set(value,'$.bodyWeightKg',?3,'$.bodyWeightMeasuredAt',?4||'T00:00:00.000')
       WHERE ${ofAthlete} AND coalesce(substr(json_extract(value,'$.bodyWeightMeasuredAt'),1,10),'')<=?4`,
      [accountId, athleteId, weightKg, day],
    )
  }

  /** Forgets the weight of that day only: another one stays true when an old record is deleted. */
  async forgetBodyWeight(accountId: string, athleteId: string, day: string): Promise<void> {
    await this.database.run(
      `UPDATE workout_local_documents
       SET value=json_set(value,'$.bodyWeightKg',null,'$.bodyWeightMeasuredAt',null)
       WHERE ${ofAthlete} AND substr(json_extract(value,'$.bodyWeightMeasuredAt'),1,10)=?3`,
      [accountId, athleteId, day],
    )
  }

  /** One measured later stays, unless that is still to come: the device's date was wrong. */
  async saveOneRepMax(
    accountId: string,
    athleteId: string,
    max: { categoryId: string; movementId: string; valueKg: number; measuredAtUtc: Date },
  ): Promise<void> {
    await this.database.run(
      `UPDATE workout_local_documents
       SET value=json_patch(value,json_object('oneRepMaxes',json_object(?4,?5),'oneRepMaxMeasuredAt',json_object(?4,?6)))
       WHERE ${ofAthlete} AND json_extract(value,'$.categoryId')=?3 AND NOT EXISTS (
         SELECT 1 FROM json_each(workout_local_documents.value,'$.oneRepMaxMeasuredAt') AS measured
         WHERE measured.key=?4 AND julianday(measured.value)>julianday(?6)
           AND julianday(measured.value)<=julianday('now'))`,
      [accountId, athleteId, max.categoryId, max.movementId, max.valueKg, max.measuredAtUtc.toISOString()],
    )
  }
}
