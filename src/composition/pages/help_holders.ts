import { SubmitReportUseCase } from '@/application/use_cases/help/submit_report_use_case'
import { PrepareReportMediaUseCase } from '@/application/use_cases/message_files/prepare_report_media_use_case'
import { forAccount } from '@/core/context/account_context'
import type { HelpKind } from '@/domain/entities/help/help_submission'
import { HelpRepository } from '@/domain/repositories/help_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { HelpFormCubit } from '@/presentation/features/help/help_form_cubit'
import { HelpHistoryCubit } from '@/presentation/features/help/help_history_cubit'

export function createHelpFormCubit(get: Lookup, accountId: string): HelpFormCubit {
  const messages = get(PrivateMessageRepository)
  return new HelpFormCubit(accountId, {
    help: forAccount(accountId, get(HelpRepository)),
    reports: new SubmitReportUseCase(get(HelpRepository)),
    loadMedia: async (localId, isWanted) => {
      const message = await messages.findByLocalId(localId)
      return message && get(PrepareReportMediaUseCase).call(message, isWanted)
    },
  })
}

export function createHelpHistoryCubit(get: Lookup, accountId: string, kind: HelpKind): HelpHistoryCubit {
  return new HelpHistoryCubit(kind, forAccount(accountId, get(HelpRepository)))
}
