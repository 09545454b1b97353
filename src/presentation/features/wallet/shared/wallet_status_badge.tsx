import { Box } from '@mui/material'
import { isTextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'

const good = ['Completed', 'Verified', 'Succeeded']
const bad = ['Failed', 'Rejected', 'NotMatched', 'Cancelled', 'Expired']

/** Returns the text for a status of the money services. A status that is unknown here counts as "pending". */
export function statusText(translate: Translate, status: string): string {
  const key = `financial.status.${status}`
  return translate.get(isTextKey(key) ? key : 'financial.status.Pending')
}

export function WalletStatusBadge({ status }: { status: string }) {
  const translate = useTranslate()
  return (
    <Box
      component="span"
      sx={({ roles, typography }) => ({
        ...typography.labelSmall,
        padding: '4px 8px',
        borderRadius: '20px',
        ...(good.includes(status)
          ? { backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer }
          : bad.includes(status)
            ? { backgroundColor: roles.errorContainer, color: roles.onErrorContainer }
            : { backgroundColor: roles.secondaryContainer, color: roles.onSecondaryContainer }),
      })}
    >
      {statusText(translate, status)}
    </Box>
  )
}
