import ExpandMoreRounded from '@mui/icons-material/ExpandMoreRounded'
import { Box, ButtonBase, Collapse, type SvgIcon, Typography } from '@mui/material'
import { type ReactNode, useState } from 'react'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface FoldedCardProps {
  icon?: typeof SvgIcon
  title: string
  subtitle?: string
  isOpenAtFirst?: boolean
  /** For a virtualized list, which has to remember the open cards because it unmounts those that are out of sight. */
  onToggled?: (isOpen: boolean) => void
  /** Rendered only while the card is open. */
  children: ReactNode
}

/** A heading that the user taps to show or hide the content below it. */
export function FoldedCard({
  icon: Icon,
  title,
  subtitle,
  isOpenAtFirst = false,
  onToggled,
  children,
}: FoldedCardProps) {
  const [isOpen, setOpen] = useState(isOpenAtFirst)
  const toggle = () => {
    setOpen(!isOpen)
    onToggled?.(!isOpen)
  }
  return (
    <Box sx={({ roles }) => ({ borderRadius: '16px', backgroundColor: roles.surfaceContainerLow })}>
      <ButtonBase aria-expanded={isOpen} onClick={toggle} sx={headingStyle}>
        {Icon && <Icon color="primary" />}
        <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
          <WrittenText variant="titleMedium" component="span" sx={{ display: 'block' }}>
            {title}
          </WrittenText>
          {subtitle && (
            <Typography variant="bodySmall" component="span">
              {subtitle}
            </Typography>
          )}
        </Box>
        <ExpandMoreRounded sx={{ rotate: isOpen ? '180deg' : 'none', transition: 'rotate 200ms linear' }} />
      </ButtonBase>
      <Collapse in={isOpen} timeout={200} unmountOnExit>
        {children}
      </Collapse>
    </Box>
  )
}

const headingStyle = {
  display: 'flex',
  gap: '12px',
  width: '100%',
  minHeight: 56,
  padding: '8px 16px',
  borderRadius: '16px',
} as const
