import { Button, Stack } from '@mui/material'
import type { GallerySection } from '../section'

const variants = ['contained', 'filled', 'outlined', 'text'] as const

export const section: GallerySection = {
  title: 'Buttons',
  examples: {
    enabled: () => (
      <Stack spacing={1}>
        {variants.map((variant) => (
          <Button key={variant} variant={variant}>
            {variant}
          </Button>
        ))}
      </Stack>
    ),
    disabled: () => (
      <Stack spacing={1}>
        {variants.map((variant) => (
          <Button key={variant} variant={variant} disabled>
            {variant}
          </Button>
        ))}
      </Stack>
    ),
  },
}
