import { Typography } from '@mui/material'

/** An IBAN or national ID with hidden digits, written from left to right in every language. */
export function MaskedNumber({ children }: { children: string }) {
  return (
    <Typography component="span" sx={{ overflowWrap: 'anywhere' }}>
      <bdi dir="ltr">{children}</bdi>
    </Typography>
  )
}
