import FactCheckOutlined from '@mui/icons-material/FactCheckOutlined'
import { Box, Chip, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { disciplineName, type WorkspaceCategory } from '@/domain/workspace/workspace_category'
import { Price, periodTitles } from './price_step'
import { SummaryRow } from './summary_row'
import { WizardSection } from './wizard_section'
import type { WorkspaceOrderState } from './workspace_order_cubit'

interface ConfirmStepProps {
  state: WorkspaceOrderState
  role: WorkspaceRoleType
  selected: readonly WorkspaceCategory[]
  /**
   * Asks for the price again. It may have changed after this step was opened, and the request for the new one may have
   * failed.
   */
  onRetry: () => void
}

/** The last step: shows all choices and the price once more before the user orders. */
export function ConfirmStep({ state, role, selected, onRetry }: ConfirmStepProps) {
  const translate = useTranslate()
  return (
    <>
      <WizardSection title={translate.get('label.workspace_step_confirm')} icon={FactCheckOutlined}>
        <SummaryRow
          label={translate.get('label.role')}
          value={translate.get(role === 'mentor' ? 'label.coach' : 'drawer.athlete')}
        />
        <SummaryRow
          label={translate.get('label.billing_period')}
          value={translate.get(periodTitles[state.billingPeriod])}
        />
        <Typography variant="titleSmall" component="h3">
          {translate.get('label.selected_categories')}
        </Typography>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
          {selected.map((category) => (
            <Chip key={category.id} label={disciplineName(category, translate.language).name} />
          ))}
        </Box>
      </WizardSection>
      <Price state={state} onRetry={onRetry} />
    </>
  )
}
