import { useTranslate } from '@/core/texts/translate'
import type { Cubit } from '@/platform/state_holders/cubit'
import { useEffects } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import type { Notice } from './notice'

/** Shows the holder's notices as snack bars. `react` is for what the page does besides, such as emptying a field. */
export function useNotices(
  holder: Pick<Cubit<unknown, Notice>, 'effects'>,
  react?: (notice: Notice) => void,
): void {
  const translate = useTranslate()
  useEffects(holder, (notice) => {
    SnackBarHelper.show(translate.explain(notice), { type: notice.type })
    react?.(notice)
  })
}
