import CheckRounded from '@mui/icons-material/CheckRounded'
import SendRounded from '@mui/icons-material/SendRounded'
import { Box } from '@mui/material'
import type { ReactNode, Ref } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { directionOf } from '@/core/theme/text_direction'
import { longestText } from '@/domain/chat/messages/longest_text'
import { RoundAction } from './round_action'

interface ChatInputBarProps {
  /** The text field, to give it the focus. */
  ref: Ref<HTMLTextAreaElement>
  text: string
  onChanged: (text: string) => void
  onSend: () => void
  /** Whether the text is an edit of a message that was already sent. */
  isEditing: boolean
  /** Whether the edit is being saved. */
  isSaving: boolean
  /** The buttons for attachments and voice messages, shown while the field is empty and nothing is edited. */
  otherActions: ReactNode
}

/** The text field and its buttons. Their layout is left-to-right in every language, like that of the messages. */
export function ChatInputBar({
  ref,
  text,
  onChanged,
  onSend,
  isEditing,
  isSaving,
  otherActions,
}: ChatInputBarProps) {
  const translate = useTranslate()
  const hint = translate.get('label.message')
  const canSend = !isSaving && text.trim() !== ''
  return (
    // Browsers store the text of a field in their own files, unencrypted, unless the form has `autoComplete="off"`. Set
    // on the field itself, that would also turn off the word suggestions of phones.
    <Box
      component="form"
      autoComplete="off"
      sx={{ display: 'flex', alignItems: 'end', gap: '16px', padding: '4px 8px' }}
    >
      <Box
        component="textarea"
        ref={ref}
        rows={1}
        maxLength={longestText}
        // A text of emojis or punctuation only has no direction, so the caret stays on the side of the placeholder.
        dir={directionOf(/[\p{L}\p{N}]/u.test(text) ? text : hint) ?? 'ltr'}
        placeholder={hint}
        aria-label={hint}
        value={text}
        // A disabled field would close the keyboard.
        readOnly={isSaving}
        onChange={(event) => onChanged(event.target.value)}
        sx={fieldStyle}
      />
      <Box
        // Keeps the focus in the field, so that the on-screen keyboard stays open.
        onMouseDown={(event) => event.preventDefault()}
        sx={{ display: 'flex', gap: '8px', paddingBottom: '4px' }}
      >
        {text === '' && !isEditing ? (
          otherActions
        ) : (
          <RoundAction
            icon={isEditing ? CheckRounded : SendRounded}
            label={translate.get(isEditing ? 'label.save' : 'label.send')}
            aria-disabled={!canSend}
            onClick={() => canSend && onSend()}
          />
        )}
      </Box>
    </Box>
  )
}

const fieldStyle = {
  flex: 1,
  minWidth: 0,
  fieldSizing: 'content',
  // In older browsers, the field cannot grow with its text, so it always has two lines.
  '@supports not (field-sizing: content)': { height: 'calc(2lh + 24px)' },
  maxHeight: 'calc(4lh + 24px)',
  padding: '0 8px',
  // A border instead of padding, because text that is scrolled away would be visible in the padding.
  border: '0 solid transparent',
  borderBlockWidth: 12,
  outline: 'none',
  resize: 'none',
  backgroundColor: 'transparent',
  textAlign: 'start',
  overscrollBehaviorY: 'contain',
  typography: 'bodyLarge',
  '&::placeholder': { color: 'inherit', opacity: 0.6 },
} as const
