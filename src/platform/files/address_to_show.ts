/**
 * The MIME type of all files that are shown or played. Views and players recognise the format by the content. The type
 * that belongs to a file's name could be that of a web page, whose scripts would run in the application's origin if the
 * URL were opened by itself.
 */
export const shownType = 'application/octet-stream'

/** Returns a URL for a view or a player. The caller has to revoke it. */
export function addressToShow(content: Blob): string {
  return URL.createObjectURL(content.slice(0, content.size, shownType))
}
