import { Box, ButtonBase, Typography } from '@mui/material'
import { type ReactNode, useRef } from 'react'
import { useHold } from '@/presentation/shared/layout/use_hold'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface DrawerCardProps {
  leading: ReactNode
  caption: string
  title: string
  /** Without it, a tap opens the list of others. */
  onTap?: () => void
  /** Opens a list of others at the card; a long press does so, too. */
  onChoose: (card: Element) => void
  /** Gets the way to that list. */
  actions: (choose: () => void) => ReactNode
  /** Below the title. */
  children?: ReactNode
}

/** What the drawer is about: the account, and its sport. */
export function DrawerCard({ leading, caption, title, onTap, onChoose, actions, children }: DrawerCardProps) {
  const card = useRef<HTMLDivElement>(null)
  const choose = () => card.current && onChoose(card.current)
  const hold = useHold((event) => {
    event.preventDefault()
    choose()
  })
  return (
    <Box
      ref={card}
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        minHeight: 72,
        paddingInlineEnd: '4px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerHigh,
      })}
    >
      <ButtonBase
        {...hold}
        onClick={onTap ?? choose}
        sx={{
          flex: 1,
          minWidth: 0,
          gap: '12px',
          paddingBlock: '12px',
          // The buttons beside it bring their own space, and a phone number needs every pixel.
          paddingInlineStart: '12px',
          borderRadius: '20px',
          textAlign: 'start',
        }}
      >
        {leading}
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography
            component="div"
            variant="labelSmall"
            sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
          >
            {caption}
          </Typography>
          <WrittenText component="div" variant="titleSmall" noWrap>
            {title}
          </WrittenText>
          {children}
        </Box>
      </ButtonBase>
      {actions(choose)}
    </Box>
  )
}
