/*
 * Lays out a price that has already been calculated: a row for each group of sports, the amounts
 * before and after the discount, then chips for the payment and the applied rules. Grouping and
 * the discount fraction come from the domain's `workspace_order`, and the wording of amounts,
 * percentages and rules from `price_texts`. `PriceCard` passes its currency down to `Group`, since
 * the groups' prices are written in the currency of the whole price.
 */
import PaymentsRounded from '@mui/icons-material/PaymentsRounded'
import ReceiptLongRounded from '@mui/icons-material/ReceiptLongRounded'
import TaskAltRounded from '@mui/icons-material/TaskAltRounded'
import { Box, Chip, Divider, Stack, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import {
  discountFraction,
  pricingGroups,
  type WorkspacePricingGroup,
  type WorkspacePricingPreview,
} from '@/domain/workspace/workspace_order'
import { discountText, priceText, ruleText } from './price_texts'
import { SummaryRow } from './summary_row'
import { WizardSection } from './wizard_section'

/** Shows what the chosen sports cost, and which discounts and other rules apply. */
export function PriceCard({ price }: { price: WorkspacePricingPreview }) {
  const translate = useTranslate()
  // `requiresPayment` is read from the price and not derived from the amount. The word for a free
  // order depends on `finalAmount` being exactly 0, the payment chip on this field.
  const { currency, requiresPayment } = price
  // Null means no discount: the original amount is then not crossed out, and the chip with the
  // percentage is left out. A fraction of 0.25 gives a chip with 25%.
  const discount = discountFraction(price)
  // A group's key is the id of its first sport, so two groups must not begin with the same one.
  // The rules are their own keys and must differ from each other as well.
  return (
    <WizardSection title={translate.get('label.pricing_preview')} icon={ReceiptLongRounded}>
      {pricingGroups(price).map((group) => (
        <Group key={group.items[0]?.categoryId} group={group} currency={currency} />
      ))}
      <Divider />
      <SummaryRow
        label={translate.get('label.original_amount')}
        value={priceText(translate, price.originalAmount, currency)}
        isStruck={discount !== null}
      />
      {discount !== null && (
        <Chip
          color="primary"
          label={translate.get('workspace.pricing_discount', {
            percent: discountText(translate.language, discount),
          })}
          sx={{ alignSelf: 'start' }}
        />
      )}
      <SummaryRow
        label={translate.get('label.final_amount')}
        value={
          price.finalAmount === 0
            ? translate.get('label.free')
            : priceText(translate, price.finalAmount, currency)
        }
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
        <Chip
          icon={requiresPayment ? <PaymentsRounded /> : <TaskAltRounded />}
          label={translate.get(requiresPayment ? 'label.payment_required' : 'label.no_payment_required')}
        />
        {price.appliedRules.map((rule) => (
          <Chip key={rule} label={ruleText(translate, rule)} />
        ))}
      </Box>
    </WizardSection>
  )
}

/** Sports that are paid for together, with their price. */
function Group({ group, currency }: { group: WorkspacePricingGroup; currency: string }) {
  const translate = useTranslate()
  const { language } = translate
  // Without a date, the line about existing coverage is left out.
  const { existingPeriodEndUtc: coveredUntil } = group
  // The fallback works sport by sport: one without a translation shows its plain name, while the
  // others stay translated.
  const names = group.items.map((item) => item.categoryNameTranslations[language] ?? item.categoryName)
  // `minWidth: 0` lets the column of texts shrink below the width of its content, so that long
  // names do not push the price out of the row.
  return (
    <Box sx={{ display: 'flex', gap: '12px' }}>
      <Stack sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="bodyMedium" sx={{ fontWeight: 700 }}>
          {group.nameTranslations[language] ?? group.name}
        </Typography>
        <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {names.join(' · ')}
        </Typography>
        {coveredUntil && (
          <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
            {translate.get('workspace.group_existing_coverage', {
              date: toCalendarDate(coveredUntil, language),
            })}
          </Typography>
        )}
      </Stack>
      <Typography variant="bodyMedium">{priceText(translate, group.finalPrice, currency)}</Typography>
    </Box>
  )
}
