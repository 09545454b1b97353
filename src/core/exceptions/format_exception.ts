/**
 * Data from outside does not have the expected format. The message must not contain the data, which may be a private
 * message or a key, because messages go into error reports.
 */
export class FormatException extends Error {
  override readonly name = 'FormatException'
}
