/*
 * Lets the user set a billing period and a discount code, and shows the price that results. Both
 * inputs go out through callbacks, and the price comes back in `state`; only the typed code is
 * also kept locally. `Price` chooses between the card, placeholders, an error and a waiting text.
 * The confirmation step uses `Price` and `periodTitles` too, so a change to either affects both
 * steps.
 */
import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded'
import ConfirmationNumberOutlined from '@mui/icons-material/ConfirmationNumberOutlined'
import ReceiptLongRounded from '@mui/icons-material/ReceiptLongRounded'
import { Alert, Stack, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkspaceBillingPeriod } from '@/domain/workspace/workspace_order'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { PriceCard } from './price_card'
import { WizardSection } from './wizard_section'
import type { WorkspaceOrderState } from './workspace_order_cubit'

/**
 * `satisfies` makes the compiler demand a text for every billing period, while `as const` keeps
 * the exact keys as types.
 */
export const periodTitles = {
  monthly: 'label.monthly',
  sixMonths: 'label.six_months',
  yearly: 'label.yearly',
} as const satisfies Record<WorkspaceBillingPeriod, string>

/**
 * The order in which the switch offers the periods. The compiler does not check that this list is
 * complete, so a new period must be added here as well as to the titles.
 */
const periods = ['monthly', 'sixMonths', 'yearly'] as const

interface PriceStepProps {
  state: WorkspaceOrderState
  onPeriodChosen: (period: WorkspaceBillingPeriod) => void
  /**
   * Gets the text just as the field reports it, including any spaces.
   */
  onDiscountCodeWritten: (text: string) => void
  /**
   * Asks for the price again. `Price` offers this only beside a failure.
   */
  onRetry: () => void
}

/** The step in which the user chooses the period and enters a discount code. Shows the resulting price. */
export function PriceStep({ state, onPeriodChosen, onDiscountCodeWritten, onRetry }: PriceStepProps) {
  const translate = useTranslate()
  // The text as it was typed. `WorkspaceOrderCubit` removes the spaces around it.
  const [code, setCode] = useState(state.discountCode)
  // The field shows the local text, not the one in `state`. Bound to a trimmed code, it would lose
  // a space as soon as it was typed. `useState` reads the code from `state` only when the step is
  // mounted, so later changes there do not reach the field.
  const write = (text: string) => {
    setCode(text)
    onDiscountCodeWritten(text)
  }
  return (
    <>
      <WizardSection
        {...guideStep('workspace.conditions')}
        title={translate.get('label.billing_period')}
        icon={CalendarMonthRounded}
      >
        <AppSegmentedSwitch
          values={periods}
          selected={state.billingPeriod}
          labelOf={(period) => translate.get(periodTitles[period])}
          onChanged={onPeriodChosen}
        />
      </WizardSection>
      <AppTextField
        label={translate.get('label.discount_code')}
        leadingIcon={ConfirmationNumberOutlined}
        enterKeyHint="done"
        autoComplete="off"
        autoCapitalize="none"
        dir="ltr"
        value={code}
        onChanged={write}
      />
      <Price state={state} onRetry={onRetry} />
    </>
  )
}

/** Shows the price, or why it is not known. */
export function Price({ state, onRetry }: Pick<PriceStepProps, 'state' | 'onRetry'>) {
  const translate = useTranslate()
  const { price, progress, failure } = state
  // A price may still be in `state` while a new one is requested. It is hidden then, because it
  // may belong to another period or code. Otherwise a price takes precedence over a failure.
  if (price && progress !== 'pricing') return <PriceCard price={price} />
  // Progress is checked before the failure, so an error left from the last attempt does not show
  // during a retry. The last case, neither progress nor failure, covers the time before a request
  // has begun.
  return (
    <WizardSection title={translate.get('label.pricing_preview')} icon={ReceiptLongRounded}>
      {progress === 'pricing' ? (
        <PriceSkeleton />
      ) : failure ? (
        <Alert
          severity="error"
          action={
            // If the user already has the membership, a retry would not help.
            failure.messageKey !== 'workspace.already_owned' && (
              <RetryButton color="inherit" sx={{ whiteSpace: 'nowrap' }} onRetry={onRetry} />
            )
          }
        >
          {translate.explain(failure)}
        </Alert>
      ) : (
        <Typography variant="bodyMedium">{translate.get('label.calculating_price')}</Typography>
      )}
    </WizardSection>
  )
}

/**
 * The widths double as keys, so they must differ from each other.
 */
function PriceSkeleton() {
  return (
    <AppShimmer>
      <Stack spacing="12px">
        {['60%', '100%', '80%'].map((width) => (
          <AppShimmerPlaceholder key={width} width={width} height={20} radius={6} />
        ))}
      </Stack>
    </AppShimmer>
  )
}
