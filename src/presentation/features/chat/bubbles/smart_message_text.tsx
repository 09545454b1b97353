import { Fragment } from 'react'
import type { Direction } from '@/core/theme/text_direction'
import { useCubitState } from '@/platform/state_holders/hooks'
import { DirectedText, renderNumbers } from '@/presentation/shared/layout/directed_text'
import type { MessageListChat } from '../message_list/message_list_chat'
import { addressOf, splitMessageText } from './split_message_text'

interface SmartMessageTextProps {
  chat: MessageListChat
  localId: number
  text: string
}

/** The words of a message, with links and mentions that can be tapped. */
export function SmartMessageText({ chat, localId, text }: SmartMessageTextProps) {
  const renderLine = (line: string, direction: Direction | undefined) =>
    splitMessageText(line).map((part, index) => {
      // The parts of a text have no identity besides their position.
      const key = index
      if (part.kind === 'words') return <Fragment key={key}>{renderNumbers(part.text, direction)}</Fragment>
      if (part.kind === 'mention') return <Mention key={key} chat={chat} localId={localId} name={part.text} />
      return (
        <a
          key={key}
          href={addressOf(part.text)}
          target="_blank"
          rel="noopener noreferrer"
          tabIndex={-1}
          dir="ltr"
        >
          {part.text}
        </a>
      )
    })
  return <DirectedText renderLine={renderLine}>{text}</DirectedText>
}

/** The name of a user, which leads to their profile. */
function Mention({ chat, localId, name }: { chat: MessageListChat; localId: number; name: string }) {
  const isLoading = useCubitState(chat, ({ mentionLoadingId }) => mentionLoadingId === localId)
  const open = () => chat.openMention(name.slice(1), localId)
  return (
    <button type="button" className="mention" dir="ltr" tabIndex={-1} aria-busy={isLoading} onClick={open}>
      {name}
    </button>
  )
}
