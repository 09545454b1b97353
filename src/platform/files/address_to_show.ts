/**
 * The type of whatever is shown or played: who does that looks into the file. The type that follows from a file's name
 * could make it a page, which would run as the application when it is opened by itself.
 */
export const shownType = 'application/octet-stream'

/** An address for a view or a player. It has to be revoked. */
export function addressToShow(content: Blob): string {
  return URL.createObjectURL(content.slice(0, content.size, shownType))
}
