import { PrepareReportMediaUseCase } from '@/application/chat/files/prepare_report_media_use_case'
import { SubmitReportUseCase } from '@/application/help/submit_report_use_case'
import { forAccount } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { HelpRepository } from '@/domain/help/help_repository'
import type { HelpKind } from '@/domain/help/help_submission'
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
      return message ? get(PrepareReportMediaUseCase).call(message, isWanted) : success(null)
    },
  })
}

export function createHelpHistoryCubit(get: Lookup, accountId: string, kind: HelpKind): HelpHistoryCubit {
  return new HelpHistoryCubit(kind, forAccount(accountId, get(HelpRepository)))
}
