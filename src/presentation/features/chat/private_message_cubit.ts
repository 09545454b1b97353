import type { Observable } from 'rxjs'
import type { VideoSelection } from '@/application/chat/files/send_media_message_use_case'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import { Cubit } from '@/platform/state_holders/cubit'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { watchPeerAction } from '@/presentation/shared/presence/peer_action'
import type { ChatContext } from './conversation/chat_context'
import type { ChatServices } from './conversation/chat_services'
import { ChatSettings } from './conversation/chat_settings'
import { Clearing } from './conversation/clearing'
import { Editing } from './conversation/editing'
import { watchFreeField } from './conversation/free_field'
import { KeptPlace } from './conversation/kept_place'
import { MediaSending } from './conversation/media_sending'
import { openMention } from './conversation/mentions'
import { MessageActions } from './conversation/message_actions'
import { NewerHistory } from './conversation/newer_history'
import { OlderHistory } from './conversation/older_history'
import { OngoingActions } from './conversation/ongoing_actions'
import { OpenedMessages } from './conversation/opened_messages'
import { Opening } from './conversation/opening'
import type { ReadingPlace } from './conversation/reading_place'
import { Replies } from './conversation/replies'
import { followReturnedWords } from './conversation/returned_words'
import { SeenReceipts } from './conversation/seen_receipts'
import { followSendFeedback, TextSending } from './conversation/text_sending'
import { Timeline } from './conversation/timeline'
import { UnreadMessages } from './conversation/unread_messages'
import { VoiceMessages } from './conversation/voice_messages'
import { WayToMessage } from './conversation/way_to_message'
import type { PrivateMessageViewModel } from './models/private_message_view_model'
import { initialState, type PrivateMessageEffect, type PrivateMessageState } from './private_message_state'

type Message = PrivateMessageViewModel

/** One open conversation of one account. Each thing that it does has a place of its own in `conversation`. */
export class PrivateMessageCubit extends Cubit<PrivateMessageState, PrivateMessageEffect> {
  // What has been written

  /** Opens the chat, or tries it again after a failure. `isAtNewest`: wherever its user has left it. */
  readonly open: (options?: { isAtNewest?: boolean }) => Promise<void>
  /** The list comes near its oldest message. It may say so as often as it likes. */
  readonly loadOlder: () => Promise<void>
  readonly loadNewer: () => Promise<void>
  readonly retryNewer: () => Promise<void>
  readonly jumpToLatest: () => Promise<void>
  /** The button that leads to the newest message was tapped. */
  readonly goToLatest: () => Promise<void>
  /** Shows the newest message that is here. */
  readonly showNewest: () => void
  /** The user wants to go on where there is something unread. */
  readonly showFirstUnread: () => Promise<void>
  /** The user has scrolled to the newest message; the list's own scrolling does not count. */
  readonly reachLatest: () => Promise<void>
  /** The peer no longer blocks the user. */
  readonly restoreHistory: () => void
  /** Whether the newest message is out of sight. */
  readonly setScrolledUp: (isScrollUp: boolean) => void

  // Messages

  /** `report` is the menu's own matter. */
  readonly perform: (
    action: Exclude<PerformMessageActionType, 'report'>,
    message: Message,
    forEveryone?: boolean,
  ) => Promise<void>
  readonly reply: (message: Message) => void
  readonly cancelReply: () => void
  /** The quote in a message was tapped: an effect says where the quoted message is. */
  readonly openReplyTarget: (message: Message) => Promise<void>
  /** A quoted message that is not among those on screen; null once it is gone. */
  readonly watchReplyTarget: (messageId: string) => Observable<Message | null>

  // Writing

  /** The text in the field. */
  readonly send: (text: string) => Promise<void>
  readonly saveEdit: (text: string) => Promise<void>
  readonly cancelEdit: () => void
  /** With each change of the text; false when there is none any more. */
  readonly setTyping: (isTyping: boolean) => void
  /** A picked and cropped picture. */
  readonly sendImage: (file: Blob, displayName: string) => Promise<void>
  readonly sendVideo: (file: Blob, displayName: string, selection: VideoSelection) => Promise<void>
  readonly startRecording: () => Promise<void>
  readonly sendRecording: () => Promise<void>
  /** Does no harm when nothing is being recorded. */
  readonly cancelRecording: () => Promise<void>

  readonly clearHistory: (forEveryone: boolean) => Promise<void>
  /** Answers the question of `overtakenClearing`. */
  readonly settleClearing: (isNewCleared: boolean) => Promise<void>
  /** For new messages; null lets them stay. */
  readonly setTtl: (ttlSeconds: number | null) => Promise<void>

  private readonly chat: ChatContext
  private readonly timeline: Timeline
  private readonly receipts: SeenReceipts
  private readonly place: KeptPlace

  constructor(
    readonly conversation: Conversation,
    /** `useCubitState(chat.files, (files) => files.get(localId))` follows the file of one message. */
    readonly files: MessageFilesCubit,
    private readonly services: ChatServices,
  ) {
    super(initialState)
    const chat = this.createContext()
    this.chat = chat
    this.own(() => files.close())
    this.own(files.effects.subscribe((messageKey) => chat.tell({ messageKey })))
    const watch = services.history.watch(conversation)
    this.own(() => watch.close())

    const settings = new ChatSettings(chat, services)
    this.receipts = new SeenReceipts(chat, services)
    this.place = new KeptPlace(chat, services)
    this.timeline = new Timeline(chat, new OpenedMessages(chat, files, services), services)
    const { place, timeline } = this
    const older = new OlderHistory(chat, timeline, watch, services)
    const way = new WayToMessage(chat, older)
    const unread = new UnreadMessages(chat, timeline, way, watch, services)
    const newer = new NewerHistory(chat, timeline, unread, watch, services)
    const opening = new Opening(chat, timeline, settings, place, way, watch, services)
    const presence = services.presence.enterChat(conversation.peerId)
    this.own(() => services.presence.exitChat(presence))
    this.open = opening.open
    this.loadOlder = older.load
    this.loadNewer = newer.loadNewer
    this.retryNewer = newer.retry
    this.jumpToLatest = newer.jump
    this.goToLatest = () => {
      way.leave()
      return newer.goToLatest()
    }
    this.showNewest = () => {
      way.leave()
      chat.announce({ name: 'scrollToLatest' })
    }
    this.showFirstUnread = unread.showFirst
    this.reachLatest = newer.reachEdge
    this.restoreHistory = older.restore
    this.setScrolledUp = (isScrollUp) => {
      this.patch({ isScrollUp })
      newer.show()
    }
    this.setTtl = settings.setTtl

    const clearing = new Clearing(chat, services)
    this.clearHistory = clearing.clear
    this.settleClearing = clearing.settle
    const replies = new Replies(chat, timeline, way, services)
    const isFieldFree = watchFreeField(chat, services)
    const editing = new Editing(chat, timeline, isFieldFree, services)
    this.perform = new MessageActions(chat, editing, files, services).perform
    this.reply = replies.select
    this.cancelReply = replies.cancel
    this.openReplyTarget = replies.openTarget
    this.watchReplyTarget = replies.watchTarget
    this.saveEdit = editing.save
    this.cancelEdit = editing.cancel

    const actions = new OngoingActions(chat, services)
    followReturnedWords(chat, isFieldFree, services)
    const texts = new TextSending(chat, actions, settings, unread, services)
    const media = new MediaSending(chat, actions, settings, replies, unread, files, services)
    const voices = new VoiceMessages(chat, actions, media, services)
    this.send = texts.send
    this.setTyping = (isTyping) => (isTyping ? actions.type() : actions.stopTyping())
    this.sendImage = (file, displayName) => media.sendPicked(file, { type: 'image', displayName })
    this.sendVideo = (file, displayName, selection) =>
      media.sendPicked(file, { type: 'video', displayName, selection })
    this.startRecording = voices.start
    this.sendRecording = voices.send
    this.cancelRecording = voices.cancel

    chat.own(
      watchPeerAction(services.events, conversation).subscribe((messageAction) =>
        chat.patch({ messageAction }),
      ),
    )
    followSendFeedback(chat, services)
  }

  /**
   * What is on screen, in runs of messages that stand one after the other. Told after each scrolling and each change
   * of the list, but not while something covers the page; what the peer wrote among it then counts as seen.
   */
  readonly observeVisible = (runs: readonly (readonly PrivateMessageViewModel[])[]): void =>
    this.receipts.observe(runs)

  /** Where the list stands, for the next time that the chat is opened; null at its newest message. */
  readonly keepPlace = (place: ReadingPlace | null): void => this.place.keep(place)

  /** Uncovers a timed picture, video or voice. To see a peer's starts its time. */
  async reveal({ localId, messageId, isMine, isCovered }: Message): Promise<void> {
    if (!isCovered || messageId === null) return
    await (isMine ? this.timeline.reveal(localId) : this.receipts.seeTimed(messageId))
  }

  /** The name is without its "@". */
  openMention(userName: string, localId: number): Promise<void> {
    return openMention(this.chat, this.services, userName, localId)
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
      changes: this.stream,
      patch: (changes) => this.patch(changes),
      announce: (effect) => this.announce(effect),
      tell: ({ messageKey }) => this.announce({ name: 'notice', messageKey }),
      own: (resource) => this.own(resource),
      begin: (request) => this.begin(request),
    }
  }
}
