/** The user wants the list as it is on the server now. */
export class ChatRefreshRequested {}

/** The list comes near its end. It may say so as often as it likes. */
export class ChatLoadMoreRequested {}

export class ChatMarkAsReadRequested {
  constructor(readonly peerId: string) {}
}

export class ChatDeleteRequested {
  constructor(
    readonly peerId: string,
    readonly options: {
      /** For the peer too. */
      readonly forEveryone: boolean
      /** False: only its messages go, the conversation stays on the list. */
      readonly removeConversation: boolean
    },
  ) {}
}

export type ChatEvent =
  ChatRefreshRequested | ChatLoadMoreRequested | ChatMarkAsReadRequested | ChatDeleteRequested
