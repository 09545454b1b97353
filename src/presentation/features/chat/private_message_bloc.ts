import type { Observable } from 'rxjs'
import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { Bloc } from '@/platform/bloc/bloc'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { watchPeerAction } from '@/presentation/shared/presence/peer_action'
import type { ChatContext } from './conversation/chat_context'
import type { ChatServices } from './conversation/chat_services'
import { ChatSettings, followRefusedChanges } from './conversation/chat_settings'
import { MediaSending } from './conversation/media_sending'
import { openMention } from './conversation/mentions'
import { MessageActions } from './conversation/message_actions'
import { NewerHistory } from './conversation/newer_history'
import { OlderHistory } from './conversation/older_history'
import { OngoingActions } from './conversation/ongoing_actions'
import { OpenedMessages } from './conversation/opened_messages'
import { Opening } from './conversation/opening'
import { KeptPlace, type ReadingPlace } from './conversation/reading_place'
import { Replies } from './conversation/replies'
import { SeenReceipts } from './conversation/seen_receipts'
import { followSendFeedback, TextSending } from './conversation/text_sending'
import { Timeline } from './conversation/timeline'
import { UnreadMessages } from './conversation/unread_messages'
import { VoiceMessages } from './conversation/voice_messages'
import { WayToMessage } from './conversation/way_to_message'
import type { PrivateMessageViewModel } from './models/private_message_view_model'
import * as event from './private_message_event'
import { initialState, type PrivateMessageEffect, type PrivateMessageState } from './private_message_state'

/**
 * One open conversation of one account. Each thing that it does has a place of its own in `conversation`; here stands
 * which event leads where.
 */
export class PrivateMessageBloc extends Bloc<
  event.PrivateMessageEvent,
  PrivateMessageState,
  PrivateMessageEffect
> {
  private readonly chat: ChatContext
  private readonly timeline: Timeline
  private readonly settings: ChatSettings
  private readonly receipts: SeenReceipts
  private readonly replies: Replies
  private readonly place: KeptPlace
  private readonly way: WayToMessage
  private readonly unread: UnreadMessages
  private readonly watch: ConversationHistoryWatch

  constructor(
    readonly conversation: Conversation,
    /** `useBlocState(bloc.files, (files) => files.get(localId))` follows the file of one message. */
    readonly files: MessageFilesCubit,
    private readonly services: ChatServices,
  ) {
    super(initialState)
    const chat = this.createContext()
    this.chat = chat
    this.own(() => files.close())
    this.own(files.effects.subscribe((messageKey) => chat.tell({ messageKey })))
    this.watch = services.history.watch(conversation)
    this.own(() => this.watch.close())

    this.receipts = new SeenReceipts(chat, services)
    this.settings = new ChatSettings(chat, services)
    this.place = new KeptPlace(chat, services)
    this.timeline = new Timeline(chat, new OpenedMessages(chat, files, services), services)
    const older = new OlderHistory(chat, this.timeline, this.watch, services)
    this.way = new WayToMessage(chat, older)
    this.unread = new UnreadMessages(chat, this.timeline, this.way, this.watch, services)
    this.replies = new Replies(chat, this.timeline, this.way, services)
    this.followHistory(older)
    this.takeWriting()
    chat.own(
      watchPeerAction(services.events, chat.conversation).subscribe((messageAction) =>
        chat.patch({ messageAction }),
      ),
    )
    followSendFeedback(chat, services)
    followRefusedChanges(chat, services)
  }

  /**
   * What is on screen, in runs of messages that stand one after the other. Told after each scrolling and each change
   * of the list, but not while something covers the page; what the peer wrote among it then counts as seen.
   */
  readonly observeVisible = (runs: readonly (readonly PrivateMessageViewModel[])[]): void =>
    this.receipts.observe(runs)

  /** Where the list stands, for the next time that the chat is opened; null at its newest message. */
  readonly keepPlace = (place: ReadingPlace | null): void => this.place.keep(place)

  /** A quoted message that is not among those on screen; null once it is gone. */
  readonly watchReplyTarget = (messageId: string): Observable<PrivateMessageViewModel | null> =>
    this.replies.watchTarget(messageId)

  private followHistory(older: OlderHistory): void {
    const { chat, services, replies, settings, timeline, unread, way, place, watch } = this
    const newer = new NewerHistory(chat, timeline, unread, watch, services)
    const opening = new Opening(chat, timeline, settings, place, way, watch, services)
    const presence = services.presence.enterChat(this.conversation.peerId)
    this.own(() => services.presence.exitChat(presence))

    this.on(event.InitEvent, opening.open, { flow: 'droppable' })
    this.on(event.LoadMoreEvent, older.load)
    this.on(event.HistoryAccessRestoredEvent, older.restore)
    this.on(event.LoadNewerMessagesEvent, newer.loadNewer)
    this.on(event.RetryNewerMessagesEvent, newer.retry)
    this.on(event.LatestMessageEdgeReachedEvent, newer.reachEdge)
    this.on(event.JumpToLatestEvent, newer.jump)
    this.on(event.ScrollToLatestTappedEvent, () => {
      way.leave()
      return newer.goToLatest()
    })
    this.on(event.ShowFirstUnreadEvent, unread.showFirst)
    this.on(event.ScrollListenerEvent, ({ isScrollUp }) => {
      this.patch({ isScrollUp })
      newer.show()
    })

    this.on(event.SelectMessageForReplyEvent, ({ message }) => replies.select(message))
    this.on(event.CancelReplyEvent, replies.cancel)
    this.on(event.OpenLocalReplyTargetEvent, ({ message }) => replies.openTarget(message))
    this.on(event.MentionTappedEvent, (tapped) => openMention(chat, services, tapped))
    this.on(event.RevealTimedFileMessageEvent, ({ message }) => this.reveal(message))
    this.on(event.UpdateChatSecuritySettingsEvent, ({ ttlSeconds }) => settings.setTtl(ttlSeconds), {
      flow: 'sequential',
    })
    this.on(event.ClearChatHistoryRequested, ({ forEveryone }) => this.clear(forEveryone), {
      flow: 'droppable',
    })
  }

  private takeWriting(): void {
    const { chat, files, services, settings, replies, unread, timeline } = this
    const actions = new OngoingActions(chat, services)
    const texts = new TextSending(chat, actions, settings, replies, unread, services)
    const media = new MediaSending(chat, actions, settings, replies, unread, files, services)
    const voices = new VoiceMessages(chat, actions, media, services)
    const menu = new MessageActions(chat, timeline, replies, files, services)

    this.on(event.SendMessageEvent, ({ text, draftId }) => texts.send(text, draftId))
    this.on(event.SendMessageActionEvent, ({ type }) =>
      type === 'typing' ? actions.type() : actions.stopTyping(),
    )
    this.on(event.ProcessAndSendImageEvent, ({ file, displayName }) =>
      media.sendPicked(file, { type: 'image', displayName }),
    )
    this.on(event.SendVideoEvent, ({ file, displayName, selection }) =>
      media.sendPicked(file, { type: 'video', displayName, selection }),
    )
    this.on(event.CheckPermissionAndStartRecordingEvent, voices.start)
    this.on(event.SendRecordingEvent, ({ durationSeconds }) => voices.send(durationSeconds))
    this.on(event.CancelRecordingEvent, voices.cancel)
    this.on(event.PerformMessageActionEvent, menu.perform)
    this.on(event.SaveMessageEditEvent, ({ text }) => menu.saveEdit(text))
    this.on(event.CancelMessageEditEvent, menu.cancelEdit)
  }

  /** To see a peer's timed file starts its time; an own one is only uncovered. */
  private reveal({ localId, messageId, isMine, isCovered }: PrivateMessageViewModel): Promise<void> | void {
    if (!isCovered || messageId === null) return
    return isMine ? this.timeline.reveal(localId) : this.receipts.seeTimed(messageId)
  }

  /** The messages go when the database lets go of them. */
  private async clear(forEveryone: boolean): Promise<void> {
    const { accountId, peerId } = this.conversation
    this.patch({ clearingHistory: true })
    const params = { peerId, forEveryone, removeConversation: false }
    const cleared = await this.services.deleteChat.call(accountId, params)
    this.patch({ clearingHistory: false })
    if (!cleared.ok) this.chat.tell(cleared.failure)
  }

  private createContext(): ChatContext {
    const current = () => this
    return {
      conversation: this.conversation,
      get state() {
        return current().state
      },
      get isClosed() {
        return current().isClosed
      },
      patch: (changes) => this.patch(changes),
      announce: (effect) => this.announce(effect),
      tell: ({ messageKey }) => this.announce({ name: 'notice', messageKey }),
      own: (resource) => this.own(resource),
      begin: (request) => this.begin(request),
    }
  }
}
