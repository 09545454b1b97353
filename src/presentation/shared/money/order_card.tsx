import CancelOutlined from '@mui/icons-material/CancelOutlined'
import PaymentRounded from '@mui/icons-material/PaymentRounded'
import { Box, Button, type SvgIcon, type Theme, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { atMostLines } from '@/core/theme/at_most_lines'
import { withAlpha } from '@/core/theme/colors'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface OrderAction {
  label: string
  isDisabled?: boolean
  onTap: () => void
}

interface OrderCardProps {
  /** What is bought. */
  name: string
  /** The service's name for the status, such as "PendingPayment". It decides the colour. */
  status: string
  /** The status in the user's language. */
  statusText: string
  price: string
  isBusy: boolean
  isHighlighted?: boolean
  /** Further details, shown above the buttons. */
  children?: ReactNode
  /** `cancel` and `pay` are left out where the order does not offer them. */
  cancel?: OrderAction | false
  pay?: OrderAction | false
  more?: OrderAction & { icon: typeof SvgIcon }
}

/** A card that shows an order, with the actions that are possible for it. */
export function OrderCard({
  name,
  status,
  statusText,
  price,
  isBusy,
  isHighlighted = false,
  children,
  cancel,
  pay,
  more,
}: OrderCardProps) {
  // If there is no cancel button, the pay button is in its place. A tap that was meant for "cancel" must not pay.
  const aimed = useAimedAt(Boolean(cancel))
  return (
    <Box
      component="article"
      sx={({ roles }) => ({
        display: 'grid',
        gridTemplateColumns: 'minmax(0, 1fr)',
        gap: '8px',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: isHighlighted ? withAlpha(roles.primaryContainer, 0.35) : roles.surfaceContainerLow,
      })}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'start', gap: '8px' }}>
        <WrittenText variant="titleSmall" component="h3" sx={nameStyle}>
          {name}
        </WrittenText>
        <StatusTag status={status} text={statusText} />
      </Box>
      <Typography variant="titleMedium" component="p" sx={{ fontWeight: 700 }}>
        {price}
      </Typography>
      {children}
      {(cancel || pay) && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', '& > *': { flex: '1 1 max-content' } }}>
          {cancel && (
            <Button
              variant="outlined"
              startIcon={<CancelOutlined />}
              disabled={isBusy || cancel.isDisabled}
              onClick={cancel.onTap}
            >
              {cancel.label}
            </Button>
          )}
          {pay && (
            <Button
              ref={aimed}
              variant="contained"
              startIcon={<BusyIcon icon={PaymentRounded} isBusy={isBusy} />}
              disabled={isBusy || pay.isDisabled}
              onClick={pay.onTap}
            >
              {pay.label}
            </Button>
          )}
        </Box>
      )}
      {more && (
        <Button
          startIcon={<more.icon />}
          onClick={more.onTap}
          sx={{ justifySelf: 'start', marginInlineStart: '-12px', marginBottom: '-8px' }}
        >
          {more.label}
        </Button>
      )}
    </Box>
  )
}

const nameStyle = {
  ...atMostLines(2),
  flex: '1 1 8rem',
  minWidth: 0,
  fontWeight: 700,
} as const

const colors: ReadonlyMap<string, (theme: Theme) => string> = new Map([
  ['Succeeded', ({ extraColors }: Theme) => extraColors.green],
  ['Cancelled', ({ roles }) => roles.outline],
  ['Expired', ({ extraColors }) => extraColors.amber],
  ['PendingPayment', ({ roles }) => roles.primary],
  ['Verifying', ({ roles }) => roles.primary],
  ['Failed', ({ roles }) => roles.error],
])

function StatusTag({ status, text }: { status: string; text: string }) {
  const color = colors.get(status) ?? (({ roles }: Theme) => roles.secondary)
  return (
    <Typography
      variant="labelMedium"
      component="span"
      sx={(theme) => ({
        padding: '4px 10px',
        border: `1px solid ${withAlpha(color(theme), 0.35)}`,
        borderRadius: '999px',
        backgroundColor: withAlpha(color(theme), 0.13),
        // The bright accent colour alone would be unreadable on a light background.
        color: `color-mix(in srgb, ${color(theme)} 45%, ${theme.roles.onSurface})`,
        fontWeight: 800,
      })}
    >
      {text}
    </Typography>
  )
}
