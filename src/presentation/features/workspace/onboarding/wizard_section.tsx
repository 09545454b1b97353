import { Stack, type SvgIcon } from '@mui/material'
import type { ReactNode } from 'react'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'

interface WizardSectionProps {
  title: string
  icon: typeof SvgIcon
  children: ReactNode
}

export function WizardSection({ title, icon, children, ...marks }: WizardSectionProps) {
  return (
    <AppFormCard {...marks}>
      <Stack spacing="12px">
        <AppSectionHeader icon={icon} title={title} compact />
        {children}
      </Stack>
    </AppFormCard>
  )
}
