import CleaningServicesRounded from '@mui/icons-material/CleaningServicesRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import MarkChatReadRounded from '@mui/icons-material/MarkChatReadRounded'
import { IconButton, Tooltip } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'

interface ChatSelectionActionsProps {
  /** Absent if all selected chats are read. */
  onMarkAsRead?: () => void
  onClearHistory: () => void
  onDelete: () => void
}

/** What can be done to all selected chats at once. */
export function ChatSelectionActions({ onMarkAsRead, onClearHistory, onDelete }: ChatSelectionActionsProps) {
  const translate = useTranslate()
  return (
    <>
      {onMarkAsRead && (
        <Tooltip title={translate.get('label.mark_as_read')}>
          <IconButton onClick={onMarkAsRead}>
            <MarkChatReadRounded />
          </IconButton>
        </Tooltip>
      )}
      <Tooltip title={translate.get('chat.clear_history')}>
        <IconButton onClick={onClearHistory}>
          <CleaningServicesRounded />
        </IconButton>
      </Tooltip>
      <Tooltip title={translate.get('label.delete_chat')}>
        <IconButton onClick={onDelete}>
          <DeleteOutlineRounded />
        </IconButton>
      </Tooltip>
    </>
  )
}
