import { WebSocket } from 'ws'

/** The browser's web socket for tests in Node: an error that nobody listens to is none. */
export class NodeWebSocket extends WebSocket {
  constructor(address: string | URL) {
    super(address)
    this.on('error', () => {})
  }
}
