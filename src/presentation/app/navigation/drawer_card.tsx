import { Box, ButtonBase, Typography } from '@mui/material'
import { type ReactNode, useRef } from 'react'
import { useHold } from '@/presentation/shared/layout/use_hold'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface DrawerCardProps {
  leading: ReactNode
  caption: string
  title: string
  /** Without it, a tap calls `onChoose`. */
  onTap?: () => void
  /** Opens a list beside the card, to choose another account or workspace. Also called by a long press. */
  onChoose: (card: Element) => void
  /** Builds the buttons of the card. `choose` calls `onChoose`. */
  actions: (choose: () => void) => ReactNode
  /** Shown below the title. */
  children?: ReactNode
}

/** A card of the drawer, for the account or for its workspace. */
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
          // There is no padding at the end: the buttons have their own, and a phone number needs all the space.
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
