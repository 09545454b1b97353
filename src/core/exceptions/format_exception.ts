/**
 * Data from outside has another shape than agreed. The message is a fixed text: what was read may be a peer's
 * words or a key, and messages go into error reports.
 */
export class FormatException extends Error {
  override readonly name = 'FormatException'
}
