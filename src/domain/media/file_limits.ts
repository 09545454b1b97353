/** In bytes; the file service takes no more. */
export const largestUpload = 100 * 1024 * 1024

/** Of a picture. Decoded, each takes four bytes: more would end the application on many phones. */
export const mostPixels = 100_000_000

/** Of a picture in a film that was sent: 4K, as larger ones are made smaller before. A player keeps a dozen of them. */
export const mostFilmPixels = 4096 * 2304
