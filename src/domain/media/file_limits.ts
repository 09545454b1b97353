/** In bytes. The file service accepts no larger files. */
export const largestUpload = 100 * 1024 * 1024

/**
 * The most pixels of a picture. Each takes four bytes once decoded, so larger pictures crash the application on many
 * phones.
 */
export const mostPixels = 100_000_000

/**
 * The most pixels in a frame of a received video: 4K. A player keeps a dozen frames in memory, so larger ones could
 * crash the application. Senders usually scale larger videos down.
 */
export const mostFilmPixels = 4096 * 2304
