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

/** The state and the actions of an open conversation. Each feature has a file of its own in `conversation/`. */
export class PrivateMessageCubit extends Cubit<PrivateMessageState, PrivateMessageEffect> {
  // The history

  /** Opens the chat, also again after a failure. `isAtNewest`: at the newest message, not where the user left it. */
  readonly open: (options?: { isAtNewest?: boolean }) => Promise<void>
  /** Loads older messages. The list can call this as often as it likes when it comes near its oldest message. */
  readonly loadOlder: () => Promise<void>
  readonly loadNewer: () => Promise<void>
  readonly retryNewer: () => Promise<void>
  readonly jumpToLatest: () => Promise<void>
  /** Goes to the newest message. If that is known to be missing on this device, tries to fetch it first. */
  readonly goToLatest: () => Promise<void>
  /** Goes to the newest message on this device. */
  readonly showNewest: () => void
  readonly showFirstUnread: () => Promise<void>
  /** To be called when the user has scrolled to the newest message, but not when the list has scrolled by itself. */
  readonly reachLatest: () => Promise<void>
  /** To be called when the peer no longer blocks the user. */
  readonly restoreHistory: () => void
  /** Tells the chat whether the user has scrolled up to older messages. */
  readonly setScrolledUp: (isScrollUp: boolean) => void

  // Messages

  /** Carries out what the user chooses in the menu of a message. The menu itself handles `reply` and `report`. */
  readonly perform: (
    action: Exclude<PerformMessageActionType, 'report'>,
    message: Message,
    forEveryone?: boolean,
  ) => Promise<void>
  readonly reply: (message: Message) => void
  readonly cancelReply: () => void
  /**
   * Looks for the message that this one quotes. If it is found, an effect tells where to show it: in the list or in a
   * sheet.
   */
  readonly openReplyTarget: (message: Message) => Promise<void>
  /**
   * Emits a quoted message that is not in the list, again after each change; null if it is gone or cannot be decrypted.
   */
  readonly watchReplyTarget: (messageId: string) => Observable<Message | null>

  // Writing

  /** Sends the text in the field as a new message. */
  readonly send: (text: string) => Promise<void>
  readonly saveEdit: (text: string) => Promise<void>
  readonly cancelEdit: () => void
  /** To be called with each change of the draft; false if it is blank now. */
  readonly setTyping: (isTyping: boolean) => void
  /** Sends a picture that was picked and cropped. */
  readonly sendImage: (file: Blob, displayName: string) => Promise<void>
  readonly sendVideo: (file: Blob, displayName: string, selection: VideoSelection) => Promise<void>
  readonly startRecording: () => Promise<void>
  readonly sendRecording: () => Promise<void>
  /** Does no harm when nothing is being recorded. */
  readonly cancelRecording: () => Promise<void>

  readonly clearHistory: (forEveryone: boolean) => Promise<void>
  /** Decides whether to clear the messages that may have come after the chat was cleared: see `overtakenClearing`. */
  readonly settleClearing: (isNewCleared: boolean) => Promise<void>
  /** Sets the timer after which new messages disappear; null turns it off. */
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
   * To be called with the messages on screen, in runs without gaps: after each scrolling and each change of the list,
   * but not while another page covers the chat. Most of the peer's messages among them then count as seen: see
   * `unseenMessages`.
   */
  readonly observeVisible = (runs: readonly (readonly PrivateMessageViewModel[])[]): void =>
    this.receipts.observe(runs)

  /** Stores where the user is reading, for the next time that the chat is opened; null at the newest message. */
  readonly keepPlace = (place: ReadingPlace | null): void => this.place.keep(place)

  /** Uncovers a timed picture, video or voice message. If the peer has sent it, this starts its timer. */
  async reveal({ localId, messageId, isMine, isCovered }: Message): Promise<void> {
    if (!isCovered || messageId === null) return
    await (isMine ? this.timeline.reveal(localId) : this.receipts.seeTimed(messageId))
  }

  /** `userName` is given without its "@". */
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
