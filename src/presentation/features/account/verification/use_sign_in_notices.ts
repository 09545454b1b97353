import { useTranslate } from '@/core/texts/translate'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useEffects } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { showAccountDeactivatedDialog } from '@/presentation/shared/help/account_deactivated_dialog'
import type { Notice } from '@/presentation/shared/notices/notice'
import type { VerificationCubit } from './verification_cubit'

/**
 * Shows the notices of the sign-in as snack bars or, if the account is deactivated, as a dialog. All pages of the
 * sign-in share the cubit, so only the page in front shows them and calls `react`.
 */
export function useSignInNotices(cubit: VerificationCubit, react: (notice: Notice) => void): void {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  useEffects(cubit, (notice) => {
    if (navigator.isCovered(route)) return
    if (notice.messageKey === 'errors.account_deactivated') void showAccountDeactivatedDialog(navigator)
    else SnackBarHelper.show(translate.explain(notice), { type: notice.type })
    react(notice)
  })
}
