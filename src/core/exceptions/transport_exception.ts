/** A packet could not be sent through the socket. */
export class TransportException extends Error {
  override readonly name = 'TransportException'

  static notConnected(ownerId: string): TransportException {
    return new TransportException(`Socket not connected for ownerId=${ownerId}`)
  }
}
