import BlockRounded from '@mui/icons-material/BlockRounded'
import LockOutlined from '@mui/icons-material/LockOutlined'
import PersonOffOutlined from '@mui/icons-material/PersonOffOutlined'
import { Box, Button, type SvgIcon, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

export type Obstacle = 'peerIsDeleted' | 'peerBlockedMe' | 'iBlockedPeer'

const looks: Record<Obstacle, { icon: typeof SvgIcon; color: 'outline' | 'error'; text: TextKey }> = {
  peerIsDeleted: { icon: PersonOffOutlined, color: 'outline', text: 'chat.peer_deleted' },
  peerBlockedMe: { icon: LockOutlined, color: 'outline', text: 'label.peer_blocked_me_message' },
  iBlockedPeer: { icon: BlockRounded, color: 'error', text: 'label.you_blocked_peer_message' },
}

interface BlockedConversationInputProps {
  obstacle: Obstacle
  /** Present only if the user has blocked the peer. */
  onUnblock?: () => void
}

/** Replaces the composer if the user cannot write to the peer, and says why. */
export function BlockedConversationInput({ obstacle, onUnblock }: BlockedConversationInputProps) {
  const translate = useTranslate()
  const { icon: Icon, color, text } = looks[obstacle]
  const aimed = useAimedAt()
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '10px',
        margin: '8px 12px calc(12px + env(safe-area-inset-bottom))',
        padding: '14px',
        border: `1px solid ${roles.outlineVariant}`,
        borderRadius: '18px',
        backgroundColor: roles.surface,
      })}
    >
      <Icon sx={({ roles }) => ({ color: roles[color] })} />
      <Typography
        variant="bodySmall"
        sx={({ roles }) => ({ flex: 1, color: roles.onSurfaceVariant, fontWeight: 600 })}
      >
        {translate.get(text)}
      </Typography>
      {onUnblock && (
        <Button ref={aimed} variant="filled" size="small" onClick={onUnblock}>
          {translate.get('label.unblock')}
        </Button>
      )}
    </Box>
  )
}
