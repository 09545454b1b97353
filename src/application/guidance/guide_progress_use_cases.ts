import { AccountContext } from '@/core/context/account_context'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { boolean, number, object, parseJson, text } from '@/core/json/json_reader'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import {
  type AppGuideId,
  type AppGuideProgress,
  appGuideCatalog,
  guideNotBegun,
} from '@/domain/guidance/app_guide'
import type { UserSettingRepository } from '@/domain/settings/user_setting_repository'

const appGuideProgressKey = (guide: AppGuideId) => `guidance.v1.${guide}`

/** Removed steps. They were the last ones of their guides, so users who stopped there have seen all the others. */
const formerSteps: readonly string[] = ['home.workspace', 'settings.help']

/** Returns how far the account has come in a guide. */
export class LoadGuideProgressUseCase extends AccountUseCase<AppGuideProgress, AppGuideId> {
  constructor(private readonly settings: Pick<UserSettingRepository, 'get'>) {
    super()
  }

  protected async execute(guide: AppGuideId): Promise<Result<AppGuideProgress>> {
    const key = appGuideProgressKey(guide)
    const setting = await this.settings.get({ accountId: AccountContext.currentId, key })
    if (!setting.ok) return setting
    if (!setting.value) return success(guideNotBegun)
    const stored = readProgress(setting.value.value)
    const step = stored && stepIn(guide, stored)
    return stored && step !== null ? success({ ...stored.progress, step }) : failed(new StorageFailure())
  }
}

interface StoredProgress {
  progress: AppGuideProgress
  stepId: string | null
}

function readProgress(json: string): StoredProgress | null {
  try {
    return parseJson(
      json,
      object((field) => ({
        progress: {
          step: field('step', number),
          dismissed: field('dismissed', boolean),
          completed: field('completed', boolean),
        },
        stepId: field('stepId', text, null),
      })),
    )
  } catch {
    // The caller turns null into a failure.
    return null
  }
}

/** Returns the next step's index; null if the progress is invalid. Found by name, as guides can get more steps. */
function stepIn(guide: AppGuideId, { stepId, progress: { step } }: StoredProgress): number | null {
  if (!Number.isInteger(step) || step < 0) return null
  if (stepId === null) return step
  const steps: readonly string[] = appGuideCatalog[guide]
  if (steps.includes(stepId)) return steps.indexOf(stepId)
  return formerSteps.includes(stepId) && stepId.startsWith(`${guide}.`) ? steps.length : null
}

export interface SaveGuideProgressParams {
  guide: AppGuideId
  progress: AppGuideProgress
}

export class SaveGuideProgressUseCase extends AccountUseCase<void, SaveGuideProgressParams> {
  constructor(private readonly settings: Pick<UserSettingRepository, 'upsert'>) {
    super()
  }

  protected execute({ guide, progress }: SaveGuideProgressParams) {
    const { step, dismissed, completed } = progress
    return this.settings.upsert({
      accountId: AccountContext.currentId,
      key: appGuideProgressKey(guide),
      value: JSON.stringify({ step, stepId: appGuideCatalog[guide][step] ?? null, dismissed, completed }),
    })
  }
}
