/** In bytes; the file service takes no more. */
export const largestUpload = 100 * 1024 * 1024

/** Of a picture. Decoded, each takes four bytes: more would end the application on many phones. */
export const mostPixels = 100_000_000

/** Of a picture in a film: 8K, which is as far as cameras go. A player keeps a dozen of them. */
export const mostFilmPixels = 8192 * 4352
