import { Typography } from '@mui/material'

/** An IBAN or national ID of which only the ends can be read; from left to right in every language. */
export function MaskedNumber({ children }: { children: string }) {
  return (
    <Typography component="span" sx={{ overflowWrap: 'anywhere' }}>
      <bdi dir="ltr">{children}</bdi>
    </Typography>
  )
}
