import {
  BehaviorSubject,
  concat,
  distinctUntilChanged,
  map,
  merge,
  of,
  skip,
  startWith,
  switchMap,
  timer,
} from 'rxjs'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** In milliseconds: how long the composer has to be idle. */
const rest = 1_000

/**
 * Emits whether unsent texts and edits may return to the text field: right after the chat was opened, and once the
 * composer has been empty and idle for a moment. Otherwise they could appear under the user's fingers while they type
 * or tap.
 */
export function watchFreeField(
  chat: ChatContext,
  { words }: Pick<ChatServices, 'words'>,
): BehaviorSubject<boolean> {
  const isTaken = () => {
    const { editing, isRecording, clearingHistory } = chat.state
    return editing !== null || isRecording || clearingHistory
  }
  const isEmpty = () => !isTaken() && !words.hasDraft
  const takings = chat.changes.pipe(startWith(null), map(isTaken), distinctUntilChanged(), skip(1))
  const isFree = new BehaviorSubject(true)
  const answers = merge(words.uses, takings).pipe(
    map(() => false),
    startWith(true),
    switchMap((isFreeNow) => concat(of(isFreeNow), timer(rest).pipe(map(isEmpty)))),
  )
  chat.own(answers.subscribe(isFree))
  return isFree
}
