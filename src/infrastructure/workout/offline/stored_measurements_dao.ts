import type { AppDatabase } from '@/infrastructure/database/app_database'

const ofAthlete = `account_id=?1 AND substr(document_key,1,11)='assignment/'
  AND json_extract(value,'$.athleteId')=?2`

/**
 * Updates the athlete's measurements in stored assignments as soon as new ones are recorded here. The next run
 * calculates its loads from them, even offline.
 */
export class StoredMeasurementsDao {
  constructor(private readonly database: AppDatabase) {}

  /** `day`: for example "2025-03-01". Does nothing if a later weight is stored. */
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

  /** Forgets the weight only if it was measured on this day: a newer one stays valid when an old record is deleted. */
  async forgetBodyWeight(accountId: string, athleteId: string, day: string): Promise<void> {
    await this.database.run(
      `UPDATE workout_local_documents
       SET value=json_set(value,'$.bodyWeightKg',null,'$.bodyWeightMeasuredAt',null)
       WHERE ${ofAthlete} AND substr(json_extract(value,'$.bodyWeightMeasuredAt'),1,10)=?3`,
      [accountId, athleteId, day],
    )
  }

  /** Does nothing if a later maximum is stored, unless its date is in the future: then the device's date was wrong. */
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
